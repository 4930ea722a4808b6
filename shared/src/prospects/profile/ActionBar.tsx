import { ChevronDown, Pencil, Quote, SquarePen, Tags, UsersRound } from 'lucide-react';
import { WRITE_MAILS } from '@/conversation/company-prompts';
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
    prompt: '请帮我对以上公司进行一次全面的背景调查',
    otherwise: 'onOpenDeepResearch',
  },
  {
    label: '定制开发信',
    Icon: SquarePen,
    prompt: WRITE_MAILS,
    otherwise: 'onCustomizeEmail',
  },
  {
    label: '找同类客户',
    Icon: UsersRound,
    prompt: '请帮我寻找与以上公司类似的潜在客户',
    otherwise: 'onFindSimilar',
  },
] as const;

interface ActionBarProps {
  profile: CompanyBasicDetailProps;
  requests: CompanyRequests;
  onEdit: () => void;
  /** The form has just been left: the focus comes back to what opened it. */
  hasEdited: boolean;
  onTag: () => void;
}

/** The next key pressed must not start a chat; whoever went on writing elsewhere while it was saved keeps the keyboard. */
const takeLostFocus = (button: HTMLElement | null) => {
  if (document.activeElement === document.body) button?.focus();
};

/** What the owner can do next. The words for the assistant wait in the composer until they are sent. */
export function ActionBar({ profile, requests, onEdit, hasEdited, onTag }: ActionBarProps) {
  const isInChat = useCurrentRoutePath().includes('chat');
  const label =
    profile.followUpLabel ?? (isInChat ? '追问' : requests.hasChat ? '去原对话追问' : '在新对话追问');
  const ask = (prompt: string, otherwise: (() => void) | undefined) => () =>
    profile.onOpenChatComposer ? requests.ask(prompt) : otherwise?.();
  return (
    <div className={styles.actions}>
      <Button size="small" tone="primary" Icon={Quote} onClick={ask('', profile.onAskFollowUp)}>
        {label}
      </Button>
      <Button
        size="small"
        Icon={Pencil}
        aria-label="编辑潜客资料"
        ref={hasEdited ? takeLostFocus : null}
        onClick={onEdit}
      >
        编辑
      </Button>
      <Button size="small" Icon={Tags} onClick={onTag}>
        标记为
        <ChevronDown size={14} aria-hidden />
      </Button>
      <i aria-hidden />
      {NEXT_STEPS.map(({ label: step, Icon, prompt, otherwise }) => (
        <Button key={step} size="small" Icon={Icon} onClick={ask(prompt, profile[otherwise])}>
          {step}
        </Button>
      ))}
    </div>
  );
}
