import { Globe } from 'lucide-react';
import type { TendataMessageAction } from '@/conversation/types';
import { CardFrame } from './CardFrame';
import { customsText } from './card-texts';

/** Card of an answer's customs records. */
export const TendataActionCard = (props: { action: TendataMessageAction; onPress(): void }) => (
  <CardFrame kind="customs" icon={Globe} text={customsText(props.action)} onPress={props.onPress} />
);
