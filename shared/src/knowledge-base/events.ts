import type { FrameDebugRecord } from './editing/frame-log';

declare module '@/platform/event-map' {
  interface CrossPlatformEvents {
    'kb-edit:frame': FrameDebugRecord;
  }
}
