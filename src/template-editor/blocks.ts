import { createElement, Image, KeyRound, QrCode, type IconNode } from 'lucide'
import { toEditorMarkup } from '@/common/markup/editing'
import { settings } from '@/common/settings'

/** The builder's styles fill every SVG in its panels, which would turn a line icon into a blot. */
export const createIcon = (icon: IconNode, size: number) =>
  createElement(icon, { width: size, height: size, style: 'fill: none' }).outerHTML

const variable = (kind: string, className = kind) =>
  `<span id="value" data="${kind}" class="${className}">&nbsp;</span>`

/** Our own pages draw such an image themselves. The service is for where else a bill goes, such as an e-mail. */
function qrAddress(): string {
  const service = settings.QR_IMAGE_URL
  return `${service}${service.includes('?') ? '&' : '?'}cht=qr&choe=UTF-8&chs=120x120&chl={{bill.qr}}`
}

const block = (label: string, icon: IconNode, content: string) => ({
  id: label,
  label,
  category: 'Basic',
  media: createIcon(icon, 40),
  content: toEditorMarkup(content),
})

export const createOwnBlocks = () => [
  block('Variables', KeyRound, variable('drop-one', 'open-drop')),
  block('Society Data', KeyRound, variable('drop-one-society')),
  block('Tariff Charges', KeyRound, variable('drop-one-charge')),
  block('Qr Code', QrCode, `<img alt="qr" src="${qrAddress()}">`),
  block('Society Logo', Image, '<img alt="SocietyLogo" src="{{societyLogo}}">'),
]
