import { subjectOf, type Subject } from '../../prospects/subject';
import type { Asked } from './script';

export const companyOf = ({ text, user_id, time, quotes, about, newId }: Asked): Subject =>
  subjectOf({ text, user_id, time, quoted: quotes[0], about, newId: () => newId('company') });
