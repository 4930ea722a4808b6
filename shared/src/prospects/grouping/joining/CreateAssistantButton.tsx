import { Plus } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { storeNewAssistantCompanies } from '@/outreach/new-assistant-companies';
import { navigation, useCurrentRoutePath } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

interface CreateAssistantButtonProps {
  /** The companies to contact; the new assistant starts with them. */
  companyIds: readonly number[];
  onClose: () => void;
}

/**
 * Shown in place of the assistants' pools if the user has no assistant yet. Not while he creates one, whose companies are selected in
 * lists that lead here too.
 */
export function CreateAssistantButton({ companyIds, onClose }: CreateAssistantButtonProps) {
  if (useCurrentRoutePath().startsWith(NAVIGATION_ROUTES.OUTREACH)) return null;
  const create = () => {
    onClose();
    storeNewAssistantCompanies(companyIds);
    navigation.navigate(NAVIGATION_ROUTES.OUTREACH_NEW);
  };
  return (
    <Button size="small" Icon={Plus} onClick={create}>
      新建触达助手
    </Button>
  );
}
