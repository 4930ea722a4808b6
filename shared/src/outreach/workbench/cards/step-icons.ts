import {
  Eye,
  Heart,
  Mail,
  MessageCircle,
  MousePointerClick,
  ThumbsUp,
  UserPlus,
  type LucideIcon,
} from 'lucide-react';
import type { StepIcon } from '../model/step-facts';

export const STEP_ICONS: Record<StepIcon, LucideIcon> = {
  like: ThumbsUp,
  heart: Heart,
  mail: Mail,
  message: MessageCircle,
  invite: UserPlus,
  view: Eye,
  click: MousePointerClick,
};
