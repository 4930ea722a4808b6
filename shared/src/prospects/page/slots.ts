import { defineSlot } from '@/platform/slots';

/** Chooses the member whose prospects are on show. Phones have no sidebar for it. */
export const MemberPicker = defineSlot<{ placeholder: string }>('member whose prospects are shown');
