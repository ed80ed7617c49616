import { createElement, Image, KeyRound, QrCode, type IconNode } from 'lucide'
import { toEditorMarkup } from '@/common/markup/editing'
import { settings } from '@/common/settings'

/** `fill: none` is necessary, because the builder's styles fill every SVG. A line icon would become a solid shape. */
export const createIcon = (icon: IconNode, size: number) =>
  createElement(icon, { width: size, height: size, style: 'fill: none' }).outerHTML

const createVariableMarkup = (kind: string, className = kind) =>
  `<span id="value" data="${kind}" class="${className}">&nbsp;</span>`

/** Our own pages draw the QR code themselves. This address is for other places that show the bill, such as e-mails. */
function getBillQrUrlTemplate(): string {
  const serviceUrl = settings.QR_IMAGE_URL
  return `${serviceUrl}${serviceUrl.includes('?') ? '&' : '?'}cht=qr&choe=UTF-8&chs=120x120&chl={{bill.qr}}`
}

const createBlock = (label: string, icon: IconNode, content: string) => ({
  id: label,
  label,
  category: 'Basic',
  media: createIcon(icon, 40),
  content: toEditorMarkup(content),
})

export const createBillBlocks = () => [
  createBlock('Variables', KeyRound, createVariableMarkup('drop-one', 'open-drop')),
  createBlock('Society Data', KeyRound, createVariableMarkup('drop-one-society')),
  createBlock('Tariff Charges', KeyRound, createVariableMarkup('drop-one-charge')),
  createBlock('Qr Code', QrCode, `<img alt="qr" src="${getBillQrUrlTemplate()}">`),
  createBlock('Society Logo', Image, '<img alt="SocietyLogo" src="{{societyLogo}}">'),
]
