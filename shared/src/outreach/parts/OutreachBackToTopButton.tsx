import { ArrowUp } from 'lucide-react';
import { IconButton } from '@/design/controls/button';

interface BackToTopProps {
  visible: boolean;
  onPress: () => void;
}

/** Belongs into the header: floating above the cards, it would cover their buttons. */
export const OutreachBackToTopButton = ({ visible, onPress }: BackToTopProps) =>
  visible ? <IconButton Icon={ArrowUp} label="回到顶部" onClick={onPress} /> : null;
