import { ChevronRight, Gift } from 'lucide-react';
import { loadedData } from '@/core/reading';
import { getEnvVar } from '@/core/settings';
import { serviceWebAddress } from '@/core/web-address';
import { Button } from '@/design/controls/button';
import { useOpenExternalUrl } from '@/design/controls/external-link/context';
import { useComposedText } from '@/design/controls/input';
import { LoadFailure, Spinner } from '@/design/controls/loading';
import { DialogClose, GeneralModal } from '@/design/controls/modal';
import { UserStar } from '@/design/icons';
import { showGlobalToast } from '@/design/theme';
import { copyTextCrossPlatform } from '@/platform/clipboard';
import { Coins } from '../Coins';
import styles from './invitation.module.css';
import { CODE_LENGTH, extractCode, useRedeem } from './use-redeem';

type Redeeming = ReturnType<typeof useRedeem>;

/** Invites friends by link or code, and redeems the code of a friend. */
export function InvitationModal({ isOpen, onClose }: { isOpen: boolean; onClose: () => void }) {
  const redeeming = useRedeem();
  return (
    <GeneralModal
      visible={isOpen}
      onClose={onClose}
      accessibilityLabel="邀请好友"
      glass
      showButton={false}
      contentPadding={0}
      width={redeeming.canRedeem ? 900 : 616}
      formContent={
        <div className={styles.invitation}>
          <header>
            <h2>叫上外贸搭子，一起赚小鱼干</h2>
            <DialogClose onClick={onClose} />
          </header>
          <div className={styles.parts}>
            <InviteFriends ownCode={redeeming.ownCode} />
            {redeeming.canRedeem ? <RedeemForm {...redeeming} /> : null}
          </div>
        </div>
      }
    />
  );
}

async function copy(text: string | undefined, what: string): Promise<void> {
  try {
    if (await copyTextCrossPlatform(text)) showGlobalToast('已复制到剪贴板', 'success');
    else showGlobalToast('当前环境不支持复制', 'warning');
  } catch (error) {
    console.error(`复制${what}失败:`, error);
    showGlobalToast('复制失败，请稍后重试', 'error');
  }
}

function InviteFriends({ ownCode }: { ownCode: Redeeming['ownCode'] }) {
  const openExternal = useOpenExternalUrl();
  const code = loadedData(ownCode)?.code;
  const linkTo = (path: string) => code && serviceWebAddress(`${path}?sId=${code}`);
  const rules = getEnvVar('INVITATION_WIKI_URL', '');
  return (
    <div className={styles.inviting}>
      <ul className={styles.rewards}>
        <li>
          <Gift size={20} aria-hidden />
          <span>邀请好友注册，你和你的好友都可获得</span>
          <b>
            <Coins count={1} />
            100 小鱼干
          </b>
        </li>
        <li>
          <UserStar />
          <span>
            如果你的好友在 <strong>30 天</strong> 内购买会员，你将获得
          </span>
          <b>
            <Coins count={2} />
            400 小鱼干
          </b>
        </li>
      </ul>
      {ownCode.state === 'failed' ? <LoadFailure text="邀请码加载失败" onRetry={ownCode.retry} /> : null}
      <p>使用你的专属邀请链接邀请用户</p>
      <div className={styles.copied}>
        <span>{linkTo('/knowledge-base')}</span>
        {/* The copied link opens the sign-in, not the page whose address is visible. */}
        <Button size="small" disabled={!code} onClick={() => void copy(linkTo('/login'), '邀请链接')}>
          复制
        </Button>
      </div>
      <p>或者，让已经注册的用户填写你的专属邀请码</p>
      <div className={styles.copied}>
        <span>{code}</span>
        <Button size="small" disabled={!code} onClick={() => void copy(code, '邀请码')}>
          复制
        </Button>
      </div>
      {rules ? (
        <button type="button" className={styles.rules} onClick={() => openExternal(rules)}>
          活动说明与规则
          <ChevronRight size={14} aria-hidden />
        </button>
      ) : null}
    </div>
  );
}

function RedeemForm({ text, setText, isBusy, redeem }: Redeeming) {
  const field = useComposedText(text, (typed) => setText(extractCode(typed)));
  const shown = field.value.slice(0, CODE_LENGTH);
  return (
    <form
      className={styles.friend}
      onSubmit={(event) => {
        event.preventDefault();
        redeem();
      }}
    >
      <h3>邀请码填写</h3>
      <p>
        若您是由好友推荐使用澜策，可在此填写邀请码。
        <br />
        填写后活动奖励小鱼干将发放至双方账户，邀请码仅可填写一次，无法修改，请核实邀请码正确。
      </p>
      <div className={styles.code}>
        <span aria-hidden>{shown.padEnd(CODE_LENGTH, '_')}</span>
        <input
          {...field}
          aria-label="邀请码"
          autoComplete="off"
          autoCapitalize="characters"
          spellCheck={false}
          data-focus-ring="none"
        />
      </div>
      <Button type="submit" tone="primary" disabled={isBusy || text.length !== CODE_LENGTH}>
        {isBusy ? <Spinner size={14} /> : null}
        {isBusy ? '提交中...' : '提交'}
      </Button>
    </form>
  );
}
