import { createStore, type StoreApi } from 'zustand';
import type { ChatContextValue } from '@/conversation/chat-context';
import { deleteAccount, sendCustomOtp } from '@/core/auth';
import { assignPagesToUser } from '@/core/auth/embedded-pages';
import type { ApiResult } from '@/core/http';
import { isResponseLost } from '@/core/http/lost-response';
import { OTP_LENGTH, readOneTimeCode } from '@/design/controls/otp';
import { showGlobalToast } from '@/design/theme';
import type { UserInfo } from '@/navigation/types';
import { readAccount, tellRefusal, type AccountAccess, type AddressKind } from './account-access';
import { clearDevice } from './clear-device';
import { createCodeRequest, NO_WAIT } from './code-request';

type Codes = Readonly<Record<AddressKind, string>>;

const CLOSED = {
  isOpen: false,
  /** The last question is on the screen. */
  asksAgain: false,
  isDeleting: false,
  shown: 'phone' as AddressKind,
  codes: { email: '', phone: '' } as Codes,
  emailWait: NO_WAIT,
  phoneWait: NO_WAIT,
};
interface DeletionState extends Readonly<typeof CLOSED> {
  open(): void;
  close(): void;
  show(kind: AddressKind): void;
  setCode(kind: AddressKind, code: string): void;
  sendCode(kind: AddressKind): Promise<void>;
  /** Checks what was typed, then asks the last question. */
  goOn(): void;
  goBack(): void;
  confirm(): Promise<void>;
}
export type DeletionStore = StoreApi<DeletionState>;

const NAMES = { email: '邮箱', phone: '手机' };
const UNBOUND = { email: '未绑定邮箱', phone: '未绑定手机号' };
const say = (text: string) => showGlobalToast(text, 'error');

/** Half a code, left behind in the part that does not show, must not spoil the whole one. */
const whole = (code: string): string | undefined => (code.length === OTP_LENGTH ? code : undefined);
export const canGoOn = ({ codes, isDeleting }: DeletionState): boolean =>
  !isDeleting && Boolean(whole(codes.email) ?? whole(codes.phone));

/** What keeps an account from being deleted with these codes. */
function deletionObstacle(user: UserInfo | null, codes: Codes): string | undefined {
  const [email, phone] = [whole(codes.email), whole(codes.phone)];
  if (!user?.email && !user?.phone) return '账号信息异常，无法注销';
  if (!email && !phone) return '请至少填写邮箱验证码或手机验证码其中一项';
  if (email && !user.email) return '当前账号未绑定邮箱';
  if (phone && !user.phone) return '当前账号未绑定手机';
  return undefined;
}

/** Deletes for certain: where the answer got lost it asks again, and an account that is gone is then no longer found. */
async function deleteForCertain(
  auth: AccountAccess['auth'],
  request: Parameters<typeof deleteAccount>[0],
): Promise<ApiResult> {
  const first = await deleteAccount(request);
  const answer = isResponseLost(first) ? await deleteAccount(request) : first;
  // Nor does it know its session any more. Either of them alone can have another reason.
  const isGone = answer.status === 404 && [401, 404].includes((await readAccount({ auth })).status);
  return isGone ? { data: undefined, status: 200 } : answer;
}

interface Leaving extends AccountAccess {
  chat: StoreApi<ChatContextValue>;
  signOut: () => Promise<void>;
}

/** Deletes the signed-in account, and with it what this device holds of its user. */
export function createDeletionStore({ auth, shell, chat, signOut }: Leaving): DeletionStore {
  const user = () => shell.getState().userInfo;
  const store = createStore<DeletionState>((set, get) => {
    const begin = (isOpen: boolean) => {
      requests.email.reset();
      requests.phone.reset();
      set({ ...CLOSED, isOpen });
    };

    return {
      ...CLOSED,
      open: () => begin(true),
      close: () => begin(false),
      show: (shown) => set({ shown }),
      setCode: (kind, code) => set({ codes: { ...get().codes, [kind]: readOneTimeCode(code) } }),
      async sendCode(kind) {
        const address = user()?.[kind];
        if (!address) return say(UNBOUND[kind]);
        const request = sendCustomOtp({ type: kind, [kind]: address });
        await requests[kind].send(
          request,
          `验证码已发送至您的${NAMES[kind]}`,
          `发送${NAMES[kind]}验证码失败`,
        );
      },
      goOn() {
        const obstacle = deletionObstacle(user(), get().codes);
        if (obstacle) say(obstacle);
        else set({ asksAgain: true });
      },
      goBack() {
        // Once it has begun there is no way back, and none may seem to be.
        if (!get().isDeleting) set({ asksAgain: false });
      },

      async confirm() {
        const user_id = auth.getState().authData?.userId;
        if (!user_id) return say('用户信息异常');
        if (get().isDeleting) return;
        set({ isDeleting: true });
        const [email, phone] = [whole(get().codes.email), whole(get().codes.phone)];
        const answer = await deleteForCertain(auth, {
          user_id,
          type: email && phone ? 'both' : email ? 'email' : 'phone',
          ...(email ? { email_otp: email } : {}),
          ...(phone ? { phone_otp: phone } : {}),
        });
        if (answer.error !== undefined) {
          tellRefusal(answer, '注销账号失败');
          return set({ isDeleting: false, asksAgain: false });
        }
        await signOut();
        // What lies on the device goes with the rest of it.
        await chat
          .getState()
          .clearAllCache()
          .catch(() => undefined);
        await assignPagesToUser(null);
        await clearDevice(user_id);
        showGlobalToast('账号已成功注销', 'success');
        begin(false);
      },
    };
  });
  const requests = {
    email: createCodeRequest((emailWait) => store.setState({ emailWait })),
    phone: createCodeRequest((phoneWait) => store.setState({ phoneWait })),
  };
  return store;
}
