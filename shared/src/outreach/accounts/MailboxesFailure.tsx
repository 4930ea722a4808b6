import { LoadFailure } from '@/design/controls/loading';

interface MailboxesFailureProps {
  mailboxes: { failure: unknown; retry: () => unknown };
}

/**
 * Says that the mailboxes of a form could not be loaded; its menu would otherwise look as if there were none. Other accounts cannot
 * be selected yet.
 */
export const MailboxesFailure = ({ mailboxes: { failure, retry } }: MailboxesFailureProps) =>
  failure ? <LoadFailure text="发信账号加载失败，暂时无法确认邮箱是否可用" onRetry={retry} /> : null;
