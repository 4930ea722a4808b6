import { Button } from '@/design/controls/button';
import { EmptyNotice } from '@/design/controls/loading';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

interface NoPoolProps {
  text: string;
  /** The companies are a colleague's, whose pools the user cannot make. */
  isColleagues?: boolean;
  onClose: () => void;
}

/** Each assistant has a pool, so whoever has none needs an assistant first. */
export const NoPool = ({ text, isColleagues = false, onClose }: NoPoolProps) => (
  <EmptyNotice text={text}>
    {isColleagues ? null : (
      <Button
        size="small"
        onClick={() => {
          onClose();
          navigation.navigate(NAVIGATION_ROUTES.OUTREACH_NEW);
        }}
      >
        新建触达助手
      </Button>
    )}
  </EmptyNotice>
);
