import { lazyPart } from '@/platform/lazy-part';
import { OutreachNav } from '@/shell/slots';

OutreachNav.fill(lazyPart(async () => (await import('./navigation/OutreachNav')).OutreachNav));
