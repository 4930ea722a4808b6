import { defineSlot } from '@/platform/slots';

/** Filled by the chat's cards, which can show customs records. */
export const CustomsReport = defineSlot<{ data: object }>('a company by its customs records');
