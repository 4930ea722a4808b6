import { ConditionSheet, type ConditionSheetProps } from './ConditionSheet';
import { useConditionsDraft } from './use-conditions';

/** Edits the conditions and schedule of an audience, starting with the stored draft. Needs a new key for each opening. */
export const AudienceConditionDrawer = (props: ConditionSheetProps) =>
  useConditionsDraft(props.agent.id).isLoaded ? <ConditionSheet {...props} /> : null;
