import type { FrameDebugRecord } from './editing/frame-log';
import type { PublishedFrame } from './editing/journal/frames';

declare module '@/platform/event-map' {
  interface CrossPlatformEvents {
    'kb-edit:frame': FrameDebugRecord;
    /** The editing assistant has changed a page, or may have. */
    'kb-edit:published': PublishedFrame;
  }
}
