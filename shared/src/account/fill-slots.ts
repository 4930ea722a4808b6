import { lazyPart } from '@/platform/lazy-part';
import { ProfileSettingsModal } from '@/shell/slots';

ProfileSettingsModal.fill(
  lazyPart(async () => (await import('./settings/ProfileSettingsModal')).ProfileSettingsModal),
);
