import { LoadFailure } from '@/design/controls/loading';

interface AccountsFailureProps {
  /** Readings of accounts. */
  accounts: readonly { failure: unknown; retry: () => unknown }[];
}

/** Says that the accounts of a form could not be loaded; its menus would otherwise look as if there were none. */
export function AccountsFailure({ accounts }: AccountsFailureProps) {
  const failed = accounts.filter(({ failure }) => failure);
  return failed.length ? (
    <LoadFailure
      text="发信账号加载失败，暂时无法确认邮箱是否可用"
      onRetry={() => Promise.all(failed.map(({ retry }) => retry()))}
    />
  ) : null;
}
