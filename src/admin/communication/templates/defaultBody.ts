import { BASE_STYLES, CONTENT_ELEMENT_ID } from '@/common/templates/template'

const createVariable = (path: string) => `<span data="drop-one" class="open-drop">{{bill.${path}}}</span>`

export const DEFAULT_BODY = `<style>
* { box-sizing: border-box }
body { line-height: 1; margin: 0 }
${BASE_STYLES}
#${CONTENT_ELEMENT_ID} { background-color: #fff }
#${CONTENT_ELEMENT_ID} .row { width: 100% !important; padding: 10px !important }
#heading { text-align: center; font-weight: bold; text-transform: uppercase }
#firm-name { font-size: 24px }
#firm-address { font-size: 14px }
#logo { width: 56px; float: right }
@media (max-width: 768px) { #${CONTENT_ELEMENT_ID} .cell { display: block !important; width: 100% !important } }
@media print {
  tr, td, th, b, strong, .font18 { font-size: 11px }
  p { margin-bottom: 0 }
  .break { page-break-after: always }
  .panel { margin-left: -20px }
  #${CONTENT_ELEMENT_ID} { zoom: 75% }
}
</style> <div id="${CONTENT_ELEMENT_ID}">
<h3 id="heading">tax invoice cum bill of supply <small>This is Default Template.</small></h3>
<div class="row">
  <div class="cell"><div class="row">
    <div class="cell"><div id="firm-name">Name of the firm</div><div id="firm-address">Street, city and postal code</div></div>
    <div class="cell"><img id="logo" src="{{societyLogo}}" alt="SocietyLogo"></div>
  </div></div>
  <div class="cell"><div class="row">
    <div class="cell"><div>Hsn Code:</div><div>Gst No :</div><div>Qr-Code</div></div>
    <div class="cell"><div>${createVariable('hsncode')}</div><div>${createVariable('gstno')}</div></div>
  </div></div>
</div>
</div>`
