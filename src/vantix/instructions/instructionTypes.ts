import { Camera, FileText, Hash, List, SquareCheck, Type, type IconNode } from 'lucide'
import { LANG } from '@/common/language/texts'
import type { InstructionType } from '../records/instruction'

export const INSTRUCTION_TYPES: Record<InstructionType, { label: string; icon: IconNode }> = {
  checkbox: { label: LANG.CHECK_BOX, icon: SquareCheck },
  text: { label: LANG.TEXT, icon: Type },
  number: { label: LANG.NUMBER, icon: Hash },
  dropdown: { label: LANG.DROPDOWN, icon: List },
  file: { label: LANG.IMAGE_ATTACHMENT, icon: Camera },
  document: { label: LANG.FILE_ATTACHMENT, icon: FileText },
}
