import { Plus } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { buildNewAssistantUrl } from '@/outreach/workbench-url';
import { navigation } from '@/routing/navigation';

interface CreateAssistantButtonProps {
  /** The companies to contact; the new assistant starts with them. */
  companyIds: readonly number[];
  onClose: () => void;
}

/** Shown in place of the assistants' pools if the user has no assistant yet. */
export const CreateAssistantButton = ({ companyIds, onClose }: CreateAssistantButtonProps) => (
  <Button
    size="small"
    Icon={Plus}
    onClick={() => {
      onClose();
      navigation.navigate(buildNewAssistantUrl(companyIds));
    }}
  >
    新建触达助手
  </Button>
);
