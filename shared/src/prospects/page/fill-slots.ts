import { lazyPart } from '@/platform/lazy-part';
import { ProspectNav } from '@/shell/slots';

ProspectNav.fill(lazyPart(async () => (await import('./nav/ProspectNav')).ProspectNav));
