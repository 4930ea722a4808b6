import { Plus } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { openNewAssistant } from '@/outreach/new-assistant-companies';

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
      openNewAssistant(companyIds);
    }}
  >
    新建触达助手
  </Button>
);
