import { Plus } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** Shown in place of the assistants' pools if the user has no assistant yet. */
export const CreateAssistantButton = ({ onClose }: { onClose: () => void }) => (
  <Button
    size="small"
    Icon={Plus}
    onClick={() => {
      onClose();
      navigation.navigate(NAVIGATION_ROUTES.OUTREACH_NEW);
    }}
  >
    新建触达助手
  </Button>
);
