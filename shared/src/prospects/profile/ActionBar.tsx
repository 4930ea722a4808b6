import { ChevronDown, Pencil, Quote, SquarePen, Tags, UsersRound } from 'lucide-react';
import { CHECK_COMPANIES, FIND_SIMILAR, WRITE_MAILS } from '@/conversation/company-prompts';
import { Button } from '@/design/controls/button';
import { SearchMagnifyingGlass } from '@/design/icons';
import { useCurrentRoutePath } from '@/routing/navigation';
import type { CompanyBasicDetailProps } from './props';
import styles from './profile.module.css';
import type { CompanyRequests } from './use-company-requests';

const NEXT_STEPS = [
  {
    label: '深度背调',
    Icon: SearchMagnifyingGlass,
    prompt: CHECK_COMPANIES,
    fallback: 'onOpenDeepResearch',
  },
  {
    label: '定制开发信',
    Icon: SquarePen,
    prompt: WRITE_MAILS,
    fallback: 'onCustomizeEmail',
  },
  {
    label: '找同类客户',
    Icon: UsersRound,
    prompt: FIND_SIMILAR,
    fallback: 'onFindSimilar',
  },
] as const;

interface ActionBarProps {
  profile: CompanyBasicDetailProps;
  requests: CompanyRequests;
  onEdit: () => void;
  /** The form was just closed: the focus returns to the edit button. */
  hasEdited: boolean;
  onTag: () => void;
}

/**
 * Restores the focus, so that the next key does not start a chat. Focus that moved elsewhere during saving stays
 * there.
 */
const restoreFocus = (button: HTMLElement | null) => {
  if (document.activeElement === document.body) button?.focus();
};

/** The owner's actions. Prompts for the assistant are put into the composer, not sent. */
export function ActionBar({ profile, requests, onEdit, hasEdited, onTag }: ActionBarProps) {
  const isInChat = useCurrentRoutePath().includes('chat');
  const label =
    profile.followUpLabel ?? (isInChat ? '追问' : requests.hasChat ? '去原对话追问' : '在新对话追问');
  const ask = (prompt: string, fallback: (() => void) | undefined) => () =>
    profile.onOpenChatComposer ? requests.ask(prompt) : fallback?.();
  return (
    <div className={styles.actions}>
      <Button size="small" tone="primary" Icon={Quote} onClick={ask('', profile.onAskFollowUp)}>
        {label}
      </Button>
      <Button
        size="small"
        Icon={Pencil}
        aria-label="编辑潜客资料"
        ref={hasEdited ? restoreFocus : null}
        onClick={onEdit}
      >
        编辑
      </Button>
      <Button size="small" Icon={Tags} onClick={onTag}>
        标记为
        <ChevronDown size={14} aria-hidden />
      </Button>
      <i aria-hidden />
      {NEXT_STEPS.map(({ label: step, Icon, prompt, fallback }) => (
        <Button key={step} size="small" Icon={Icon} onClick={ask(prompt, profile[fallback])}>
          {step}
        </Button>
      ))}
    </div>
  );
}
