import { ArrowLeft } from 'lucide-react';
import { Button } from '@/design/controls/button';

export const OutreachBackToWorkbenchButton = ({
  compact = false,
  onPress,
}: {
  compact?: boolean;
  onPress: () => void;
}) => (
  <Button
    tone="quiet"
    size={compact ? 'small' : 'medium'}
    data-flush-right={compact || undefined}
    Icon={ArrowLeft}
    onClick={onPress}
  >
    返回工作台
  </Button>
);
