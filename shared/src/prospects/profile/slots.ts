import { defineSlot } from '@/platform/slots';
import type { TradeRecordsProps } from './props';

/** The chat's cards fill it: they know customs records. */
export const TradeRecords = defineSlot<TradeRecordsProps>('customs records of a company');
