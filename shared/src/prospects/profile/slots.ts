import { defineSlot } from '@/platform/slots';
import type { TradeRecordsProps } from './props';

/** Filled by `chat/cards`, which owns customs records. */
export const TradeRecords = defineSlot<TradeRecordsProps>('customs records of a company');
