import type { ProspectTag } from '@/prospects/data/tag';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPoolFilter } from '../model/pool-filter';

export interface OutreachPoolFilterModalProps {
  visible: boolean;
  onClose: () => void;
  /** Compare it by value: the board may hand over a new record with the same content. */
  initialCriteria: OutreachPoolFilter;
  onApply: (filter: OutreachPoolFilter) => void;
  /** Countries and sizes to choose from are theirs. */
  filterOptionMembers: readonly Pick<OutreachPoolMember, 'country_code' | 'employees'>[];
  availableTags: readonly ProspectTag[];
  resultCount?: number;
}
export interface OutreachPoolAddProspectsModalProps {
  visible: boolean;
  agentId: number;
  onClose: () => void;
  onEnrolled: () => Promise<void> | void;
}
