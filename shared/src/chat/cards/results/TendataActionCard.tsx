import { Globe } from 'lucide-react';
import type { TendataMessageAction } from '@/conversation/types';
import { CardFrame } from './CardFrame';
import { customsText } from './card-texts';

/** The customs records of an answer. */
export const TendataActionCard = (props: { action: TendataMessageAction; onPress(): void }) => (
  <CardFrame kind="customs" icon={Globe} text={customsText(props.action)} onPress={props.onPress} />
);
