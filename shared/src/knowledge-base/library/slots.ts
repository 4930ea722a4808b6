import { defineSlot } from '@/platform/slots';

/** The chat's cards fill it: they know customs records. */
export const CustomsReport = defineSlot<{ data: object }>('a company by its customs records');
