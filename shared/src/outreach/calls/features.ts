import { readData } from '@/agents/calls/read-data';
import { apiCall, type ApiResult } from '@/core/http';
import { OUTREACH_V2_FLAGS_OFF, type OutreachV2Flags } from '../model/features';

interface FeaturesAnswer {
  kill_switch?: boolean;
  flags?: Partial<Record<string, unknown>>;
}

/** Missing flags are off. */
export function normalizeOutreachV2Flags({ kill_switch, flags }: FeaturesAnswer): OutreachV2Flags {
  const names = Object.keys(OUTREACH_V2_FLAGS_OFF) as (keyof OutreachV2Flags)[];
  const isOn = (name: string) => kill_switch !== true && !!flags?.[name];
  return Object.fromEntries(names.map((name) => [name, isOn(name)])) as unknown as OutreachV2Flags;
}

export const getOutreachV2Features = async (): Promise<ApiResult<FeaturesAnswer>> =>
  readData(await apiCall('/outreach/features'), '加载触达版本信息失败');
