import { Plus } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { storeNewAssistantCompanies } from '@/outreach/new-assistant-companies';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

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
      storeNewAssistantCompanies(companyIds);
      navigation.navigate(NAVIGATION_ROUTES.OUTREACH_NEW);
    }}
  >
    新建触达助手
  </Button>
);
