import { isRecord } from '@/platform/is-record';
import { readData } from '@/agents/calls/read-data';
import { apiCall, jsonRequest, type ApiResult } from '@/core/http';

/** Channels that are still being built. Users can ask for one, once. */
export const UNRELEASED_OUTREACH_CHANNELS = ['linkedin', 'whatsapp', 'facebook', 'instagram'] as const;
export type UnreleasedChannel = (typeof UNRELEASED_OUTREACH_CHANNELS)[number];

export interface OutreachChannelRoadmapEntry {
  channel: UnreleasedChannel;
  progress_percent: number;
  urge_count: number;
  /** This user has asked for it. */
  urged: boolean;
}
export interface OutreachChannelUrgeResult {
  channel: UnreleasedChannel;
  progress_percent: number;
  urge_count: number;
  /** The user's place among those who asked; 0 when it is not known. */
  rank: number;
  already_urged: boolean;
}

const PATH = '/outreach/channel-roadmap';

export const isUnreleasedChannel = (channel: unknown): channel is UnreleasedChannel =>
  UNRELEASED_OUTREACH_CHANNELS.some((known) => known === channel);

/** A whole number from 0, whatever came. */
export function toCount(value: unknown): number {
  const count = Number(value);
  return Number.isFinite(count) && count > 0 ? Math.trunc(count) : 0;
}

export const getOutreachChannelRoadmap = async (): Promise<ApiResult<OutreachChannelRoadmapEntry[]>> =>
  readData<OutreachChannelRoadmapEntry[]>(await apiCall(PATH), '加载渠道进度失败', (data) => {
    const { channels } = data as { channels?: unknown };
    return (Array.isArray(channels) ? channels : [])
      .filter(isRecord)
      .flatMap(({ channel, progress_percent, urge_count, urged }) =>
        isUnreleasedChannel(channel)
          ? [
              {
                channel,
                progress_percent: toCount(progress_percent),
                urge_count: toCount(urge_count),
                urged: Boolean(urged),
              },
            ]
          : [],
      );
  });

export const urgeOutreachChannel = async (
  asked: UnreleasedChannel,
  words = '',
): Promise<ApiResult<OutreachChannelUrgeResult>> => {
  const message = words.trim();
  const body = { channel: asked, ...(message && { message }) };
  return readData<OutreachChannelUrgeResult>(
    await apiCall(`${PATH}/urge`, jsonRequest('POST', body)),
    '催促失败，请稍后重试',
    ({ channel, progress_percent, urge_count, rank, already_urged }) => ({
      channel: isUnreleasedChannel(channel) ? channel : asked,
      progress_percent: toCount(progress_percent),
      urge_count: toCount(urge_count),
      rank: toCount(rank),
      already_urged,
    }),
  );
};
