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

/** Loads the progress of upcoming channels; after a failure, again when the user opens one. */
export function useRoadmap() {
  const [roadmap, setRoadmap] = useState<Roadmap>({});
  const [open, setOpen] = useState<UnreleasedChannel | null>(null);
  useEffect(() => {
    let isShown = true;
    void loadRoadmap().then((entries) => isShown && entries && setRoadmap(entries));
    return () => {
      isShown = false;
    };
  }, []);

  return {
    entry: open ? roadmap[open] : undefined,
    show: async (channel: UnreleasedChannel) => {
      if (!roadmap[channel]) {
        const entries = await loadRoadmap();
        if (entries) setRoadmap(entries);
        if (!entries?.[channel]) return showGlobalToast('渠道进度加载失败，请稍后重试', 'error');
      }
      setOpen(channel);
    },
    close: () => setOpen(null),
    markUrged: ({ channel, progress_percent, urge_count }: OutreachChannelUrgeResult) =>
      setRoadmap((known) => ({
        ...known,
        [channel]: { channel, progress_percent, urge_count, urged: true },
      })),
  };
}
