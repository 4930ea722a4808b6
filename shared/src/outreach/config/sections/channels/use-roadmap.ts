import { useEffect, useState } from 'react';
import { showGlobalToast } from '@/design/theme';
import {
  getOutreachChannelRoadmap,
  type OutreachChannelRoadmapEntry,
  type OutreachChannelUrgeResult,
  type UnreleasedChannel,
} from '../../../calls/channel-roadmap';

type Roadmap = Partial<Record<UnreleasedChannel, OutreachChannelRoadmapEntry>>;

async function loadRoadmap(): Promise<Roadmap | null> {
  const response = await getOutreachChannelRoadmap();
  return response.error === undefined
    ? Object.fromEntries(response.data.map((entry) => [entry.channel, entry]))
    : null;
}

/**
 * The progress of channels that are not released yet. The user can open one and urge its developers. If loading has
 * failed, it is repeated then.
 */
export function useRoadmap() {
  const [roadmap, setRoadmap] = useState<Roadmap>({});
  const [openChannel, setOpenChannel] = useState<UnreleasedChannel | null>(null);
  useEffect(() => {
    let isMounted = true;
    void loadRoadmap().then((entries) => isMounted && entries && setRoadmap(entries));
    return () => {
      isMounted = false;
    };
  }, []);

  return {
    entry: openChannel ? roadmap[openChannel] : undefined,
    show: async (channel: UnreleasedChannel) => {
      if (!roadmap[channel]) {
        const entries = await loadRoadmap();
        if (entries) setRoadmap(entries);
        if (!entries?.[channel]) return showGlobalToast('渠道进度加载失败，请稍后重试', 'error');
      }
      setOpenChannel(channel);
    },
    close: () => setOpenChannel(null),
    markUrged: ({ channel, progress_percent, urge_count }: OutreachChannelUrgeResult) =>
      setRoadmap((current) => ({
        ...current,
        [channel]: { channel, progress_percent, urge_count, urged: true },
      })),
  };
}
