import { Button } from '@/design/controls/button';
import { EmptyNotice } from '@/design/controls/loading';
import type { ProspectCompanyEditFormProps } from '../profile/props';

/** Stands where companies will be changed, and says that they cannot be yet. */
export const ProspectCompanyEditForm = ({ onCancel }: ProspectCompanyEditFormProps) => (
  <EmptyNotice text="编辑潜客资料还在准备中">
    <Button onClick={onCancel}>返回</Button>
  </EmptyNotice>
);
