import type { FrameDebugRecord } from './editing/frame-log';
import type { EditRole } from './editing/roles';

declare module '@/platform/event-map' {
  interface CrossPlatformEvents {
    'kb-edit:frame': FrameDebugRecord;
    /** The editing assistant has changed a page of the role, or may have. */
    'kb-edit:published': { role: EditRole };
  }
}
