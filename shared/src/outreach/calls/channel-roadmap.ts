import { isRecord } from '@/platform/is-record';
import { readData } from '@/agents/calls/read-data';
import { apiCall, sendChange, type ApiResult } from '@/core/http';

/** Channels that are not released yet. Users can vote for each one once. */
const UNRELEASED_OUTREACH_CHANNELS = ['linkedin', 'whatsapp', 'facebook', 'instagram'] as const;
export type UnreleasedChannel = (typeof UNRELEASED_OUTREACH_CHANNELS)[number];

export interface OutreachChannelRoadmapEntry {
  channel: UnreleasedChannel;
  progress_percent: number;
  urge_count: number;
  /** Whether this user has voted for it. */
  urged: boolean;
}
export interface OutreachChannelUrgeResult {
  channel: UnreleasedChannel;
  progress_percent: number;
  urge_count: number;
  /** The user's position among the voters; 0 if unknown. */
  rank: number;
  already_urged: boolean;
}

const PATH = '/outreach/channel-roadmap';

export const isUnreleasedChannel = (channel: unknown): channel is UnreleasedChannel =>
  UNRELEASED_OUTREACH_CHANNELS.some((known) => known === channel);

/** Converts any value to a non-negative integer. */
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

/** The service counts one vote of each user. */
export const urgeOutreachChannel = async (
  requested: UnreleasedChannel,
  comment = '',
): Promise<ApiResult<OutreachChannelUrgeResult>> => {
  const body = { channel: requested, message: comment.trim() || undefined };
  return readData<OutreachChannelUrgeResult>(
    await sendChange('POST', `${PATH}/urge`, body, 'repeatable'),
    '催促失败，请稍后重试',
    ({ channel, progress_percent, urge_count, rank, already_urged }) => ({
      channel: isUnreleasedChannel(channel) ? channel : requested,
      progress_percent: toCount(progress_percent),
      urge_count: toCount(urge_count),
      rank: toCount(rank),
      already_urged,
    }),
  );
};
