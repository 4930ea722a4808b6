import { lazyPart } from '@/platform/lazy-part';
import { MemberPicker } from '@/prospects/page/slots';

MemberPicker.fill(lazyPart(async () => (await import('./sidebar/chats/MemberFilter')).MemberFilter));
