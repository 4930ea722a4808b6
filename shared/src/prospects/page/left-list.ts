import { defineLeftBehind } from '@/platform/left-behind';
import { useCustomerStore } from '../store/store';
import type { Choice } from './choice';
import type { ChosenGroup } from './use-groups';

/** What narrowed the list that a phone has left for one of its companies. */
interface LeftList {
  choice: Choice;
  search: string;
  group: ChosenGroup | null;
}
const useList = defineLeftBehind<LeftList>();

/** After a company's page the same list is there again; after any other, all companies. */
export const useLeftList = () => useList(useCustomerStore());
