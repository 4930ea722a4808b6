import { createStore, type StoreApi } from 'zustand';
import type { ChatContextValue } from '@/conversation/chat-context';
import { deleteAccount, hasEndedDespiteError, sendCustomOtp, type AuthData } from '@/core/auth';
import { assignPagesToUser } from '@/core/auth/embedded-pages';
import type { ApiResult } from '@/core/http';
import { isPermanentRefusal, isResponseLost } from '@/core/http/lost-response';
import { OTP_LENGTH, readOneTimeCode } from '@/design/controls/otp';
import { showGlobalToast } from '@/design/theme';
import type { UserInfo } from '@/navigation/types';
import { showFailure, type AccountAccess, type AddressKind } from './account-access';
import { clearDevice } from './clear-device';
import { createCodeRequest, NO_WAIT } from './code-request';

type Codes = Readonly<Record<AddressKind, string>>;

const CLOSED = {
  isOpen: false,
  /** Whether the final confirmation is visible. */
  isConfirming: false,
  isDeleting: false,
  /** The address whose code the user is entering. */
  method: 'phone' as AddressKind,
  codes: { email: '', phone: '' } as Codes,
  emailWait: NO_WAIT,
  phoneWait: NO_WAIT,
};
interface DeletionState extends Readonly<typeof CLOSED> {
  open(): void;
  close(): void;
  setMethod(kind: AddressKind): void;
  setCode(kind: AddressKind, code: string): void;
  sendCode(kind: AddressKind): Promise<void>;
  /** Validates the codes, then opens the final confirmation. */
  continue(): void;
  goBack(): void;
  confirm(): Promise<void>;
}
export type DeletionStore = StoreApi<DeletionState>;

const NAMES = { email: '邮箱', phone: '手机' };
const UNBOUND = { email: '未绑定邮箱', phone: '未绑定手机号' };
const showError = (text: string) => showGlobalToast(text, 'error');

/** Ignores an incomplete code, which may be left in the hidden field. */
const completeCode = (code: string): string | undefined => (code.length === OTP_LENGTH ? code : undefined);
export const canContinue = ({ codes, isDeleting }: DeletionState): boolean =>
  !isDeleting && Boolean(completeCode(codes.email) ?? completeCode(codes.phone));

/** Returns why the account cannot be deleted with these codes, if so. */
function deletionError(user: UserInfo | null, codes: Codes): string | undefined {
  const [email, phone] = [completeCode(codes.email), completeCode(codes.phone)];
  if (!user?.email && !user?.phone) return '账号信息异常，无法注销';
  if (!email && !phone) return '请至少填写邮箱验证码或手机验证码其中一项';
  if (email && !user.email) return '当前账号未绑定邮箱';
  if (phone && !user.phone) return '当前账号未绑定手机';
  return undefined;
}

/**
 * Deletes the account. If the response is lost, tries again as soon as the service responds: the account may then be
 * gone already.
 */
async function deleteWithRetry(
  session: AuthData,
  request: Parameters<typeof deleteAccount>[0],
): Promise<ApiResult> {
  const first = await deleteAccount(request);
  const hasEnded = await hasEndedDespiteError(session, first);
  const response = isResponseLost(first) ? await deleteAccount(request) : first;
  // Each refusal alone can have other causes, such as a lost session or a used code.
  return hasEnded && isPermanentRefusal(response.status) ? { data: undefined, status: 200 } : response;
}

interface DeletionAccess extends AccountAccess {
  chat: StoreApi<ChatContextValue>;
  signOut: () => Promise<void>;
}

/** Deletes the signed-in account and the user's data on this device. */
export function createDeletionStore({ auth, navigationStore, chat, signOut }: DeletionAccess): DeletionStore {
  const user = () => navigationStore.getState().userInfo;
  const store = createStore<DeletionState>((set, get) => {
    const reset = (isOpen: boolean) => {
      requests.email.reset();
      requests.phone.reset();
      set({ ...CLOSED, isOpen });
    };

    return {
      ...CLOSED,
      open: () => reset(true),
      close: () => reset(false),
      setMethod: (method) => set({ method }),
      setCode: (kind, code) => set({ codes: { ...get().codes, [kind]: readOneTimeCode(code) } }),
      async sendCode(kind) {
        const address = user()?.[kind];
        if (!address) return showError(UNBOUND[kind]);
        const request = sendCustomOtp({ type: kind, [kind]: address });
        await requests[kind].send(
          request,
          `验证码已发送至您的${NAMES[kind]}`,
          `发送${NAMES[kind]}验证码失败`,
        );
      },
      continue() {
        const error = deletionError(user(), get().codes);
        if (error) showError(error);
        else set({ isConfirming: true });
      },
      goBack() {
        // A running deletion cannot be cancelled.
        if (!get().isDeleting) set({ isConfirming: false });
      },

      async confirm() {
        const { authData } = auth.getState();
        if (!authData) return showError('用户信息异常');
        const user_id = authData.userId;
        set({ isDeleting: true });
        const [email, phone] = [completeCode(get().codes.email), completeCode(get().codes.phone)];
        const response = await deleteWithRetry(authData, {
          user_id,
          type: email && phone ? 'both' : email ? 'email' : 'phone',
          ...(email ? { email_otp: email } : {}),
          ...(phone ? { phone_otp: phone } : {}),
        });
        if (response.error !== undefined) {
          showFailure(response, '注销账号失败');
          return set({ isDeleting: false, isConfirming: false });
        }
        await signOut();
        // Drops the chats in memory too.
        await chat
          .getState()
          .clearAllCache()
          .catch(() => undefined);
        // Clears what web pages inside the client stored, such as their sign-in.
        await assignPagesToUser(null);
        await clearDevice(user_id);
        showGlobalToast('账号已成功注销', 'success');
        reset(false);
      },
    };
  });
  const requests = {
    email: createCodeRequest((emailWait) => store.setState({ emailWait })),
    phone: createCodeRequest((phoneWait) => store.setState({ phoneWait })),
  };
  return store;
}
