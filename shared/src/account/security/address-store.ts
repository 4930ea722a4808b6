import { createStore, type StoreApi } from 'zustand';
import { bindAccount, sendBindOtp, sendCustomOtp, verifyCustomOtp } from '@/core/auth';
import { toUserMessage } from '@/core/errors';
import { unbindEmail } from '@/core/http';
import { OTP_LENGTH, readOneTimeCode } from '@/design/controls/otp';
import { showGlobalToast } from '@/design/theme';
import { cleanPhoneText } from '@/design/values/phone-text';
import { changeUserInfo } from '@/navigation/change-user-info';
import { isDone, tellRefusal, type AccountAccess, type AddressKind } from './account-access';
import { createCodeRequest, NO_WAIT } from './code-request';

const CLOSED = {
  kind: null as AddressKind | null,
  /** A bound phone is proved before another one takes its place, a bound e-mail given up; what is not bound is new. */
  step: 'bound' as 'bound' | 'new',
  /** A new phone without its country code. */
  address: '',
  code: '',
  codeError: '',
  wait: NO_WAIT,
  isSubmitting: false,
};
export interface AddressState extends Readonly<typeof CLOSED> {
  open(kind: AddressKind): void;
  close(): void;
  setAddress(address: string): void;
  setCode(code: string): void;
  sendCode(): Promise<void>;
  submit(): Promise<void>;
}
export type AddressStore = StoreApi<AddressState>;

const NAMES = { email: '邮箱', phone: '手机号' };
const say = (text: string) => showGlobalToast(text, 'error');

/**
 * Binds, changes and unbinds the phone number and the e-mail address of the signed-in account. With `bindsAlone` a new
 * address needs no other one beside it.
 */
export function createAddressStore(access: AccountAccess, bindsAlone = false): AddressStore {
  const { shell } = access;
  const user = () => shell.getState().userInfo;

  /** Tells which other address has to be bound first. */
  const mayBind = (kind: AddressKind): boolean => {
    const other = kind === 'email' ? 'phone' : 'email';
    if (bindsAlone || user()?.[other]) return true;
    say(`请先绑定${NAMES[other]}`);
    return false;
  };

  const store = createStore<AddressState>((set, get) => {
    /** Its form may have been closed, and another one opened, while the service was asked. */
    let form = 0;
    const begin = (start: Partial<AddressState>) => {
      form += 1;
      codes.reset();
      set({ ...CLOSED, ...start });
    };
    const newAddress = () => {
      const { kind, address } = get();
      if (kind === 'email') return address.replace(/\s/g, '');
      const phone = cleanPhoneText(address);
      return phone && `+86${phone}`;
    };

    async function bind(kind: AddressKind): Promise<boolean> {
      const address = newAddress();
      const answer = await bindAccount({ type: kind, [kind]: address, otp: get().code });
      // The record may spell a number in another way.
      const plain = kind === 'phone' ? cleanPhoneText : (text: string) => text.toLowerCase();
      const isBound = await isDone(answer, access, (now) => plain(now[kind] ?? '') === plain(address));
      if (!isBound) tellRefusal(answer, '绑定账号失败');
      return isBound;
    }
    async function unbind(): Promise<boolean> {
      const { user_id, email } = user() ?? {};
      if (!user_id || !email) {
        say('用户信息不完整');
        return false;
      }
      const answer = await unbindEmail(user_id, { email, otp: get().code });
      const isUnbound = await isDone(answer, access, (now) => !now.email);
      if (isUnbound)
        showGlobalToast(answer.error === undefined ? answer.data.message : '邮箱解绑成功', 'success');
      else tellRefusal(answer, '解绑失败');
      return isUnbound;
    }
    async function provePhone(isOpen: () => boolean): Promise<void> {
      const phone = user()?.phone;
      if (!phone) return say('未绑定手机号');
      const answer = await verifyCustomOtp({ type: 'phone', phone, otp: get().code });
      if (!isOpen()) return;
      if (answer.error === undefined) {
        begin({ kind: 'phone', step: 'new' });
        showGlobalToast('验证成功，请输入新手机号', 'success');
        return;
      }
      tellRefusal(answer, '验证码校验失败');
      set({ codeError: toUserMessage(answer, { fallback: '验证码错误' }).message });
    }

    return {
      ...CLOSED,
      open(kind) {
        const isBound = Boolean(user()?.[kind]);
        // Said before the old number is proved, which would be for nothing.
        if (kind === 'phone' && isBound && !mayBind('phone')) return;
        begin({ kind, step: isBound ? 'bound' : 'new' });
      },
      close: () => begin({}),
      setAddress(address) {
        // The wait was for the address that had a slip in it.
        if (address !== get().address) codes.reset();
        set({ address });
      },
      setCode: (code) => set({ code: readOneTimeCode(code) }),

      async sendCode() {
        const { kind, step } = get();
        if (!kind) return;
        if (step === 'bound') {
          const request = sendCustomOtp({ type: kind, [kind]: user()?.[kind] ?? '' });
          return codes.send(request, '验证码已发送', '发送验证码失败');
        }
        if (!mayBind(kind)) return;
        const request = sendBindOtp({ type: kind, [kind]: newAddress() });
        return codes.send(request, '验证码已发送至您的新账号', '发送绑定验证码失败');
      },

      async submit() {
        const { kind, step, code, isSubmitting } = get();
        if (!kind || isSubmitting) return;
        if (step === 'new' && !newAddress()) return say('请填写完整信息');
        if (code.length !== OTP_LENGTH) return;
        const mine = form;
        const isOpen = () => mine === form;
        const address = newAddress();
        set({ isSubmitting: true, codeError: '' });
        if (kind === 'phone' && step === 'bound') await provePhone(isOpen);
        else if (await (step === 'new' ? bind(kind) : unbind())) {
          await changeUserInfo(shell, { [kind]: step === 'new' ? address : null });
          if (isOpen()) get().close();
        }
        if (isOpen()) set({ isSubmitting: false });
      },
    };
  });
  const codes = createCodeRequest((wait) => store.setState({ wait }));
  return store;
}
