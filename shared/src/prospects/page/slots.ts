import { defineSlot } from '@/platform/slots';

/** Selects the member whose prospects are visible; for phones, which have no sidebar. */
export const MemberPicker = defineSlot<{ placeholder: string }>('member whose prospects are shown');
