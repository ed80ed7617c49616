import type { Area } from '@/common/complaints/complaintRecord'
import { parseJsonList } from '@/common/format/parseJson'

export const getAreaClusters = (area?: Area) => parseJsonList<string>(area?.associated_with)
