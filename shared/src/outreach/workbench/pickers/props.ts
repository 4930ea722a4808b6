import type { ProspectTag } from '@/prospects/data/tag';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPoolFilter } from '../model/pool-filter';

export interface OutreachPoolFilterModalProps {
  onClose: () => void;
  initialCriteria: OutreachPoolFilter;
  onApply: (filter: OutreachPoolFilter) => void;
  /** Companies whose countries and sizes are offered as options. */
  filterOptionMembers: readonly Pick<OutreachPoolMember, 'country_code' | 'employees'>[];
  availableTags: readonly ProspectTag[];
  resultCount: number;
}
export interface OutreachPoolAddProspectsModalProps {
  agentId: number;
  onClose: () => void;
  onEnrolled: () => Promise<void> | void;
}
