import { createStore, type StoreApi } from 'zustand';
import { bindAccount, sendBindOtp, sendCustomOtp, verifyCustomOtp } from '@/core/auth';
import { sendChange } from '@/core/http';
import { OTP_LENGTH, readOneTimeCode } from '@/design/controls/otp';
import { showGlobalToast } from '@/design/theme';
import { cleanPhoneText } from '@/design/values/phone-text';
import { changeUserInfo } from '@/navigation/change-user-info';
import { failureText, isApplied, showFailure, type AccountAccess, type AddressKind } from './account-access';
import { createCodeRequest, NO_WAIT } from './code-request';

const unbindEmail = (userId: string, confirmation: { email: string; otp: string }) =>
  sendChange<{ message?: string } | null>(
    'POST',
    `/user-info/${encodeURIComponent(userId)}/unbind-email`,
    confirmation,
    'followed',
  );

const CLOSED = {
  kind: null as AddressKind | null,
  /**
   * "bound" confirms the current phone before it is replaced, or unbinds the current e-mail address; "new" binds one.
   */
  step: 'bound' as 'bound' | 'new',
  /** The new one; a phone number without its country code. */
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
const showError = (text: string) => showGlobalToast(text, 'error');

/**
 * Binds, changes and unbinds the phone number and e-mail address of the account. By default one can only be bound if
 * the other is; `allowsSingleAddress` lifts this rule.
 */
export function createAddressStore(access: AccountAccess, allowsSingleAddress: boolean): AddressStore {
  const { navigationStore } = access;
  const user = () => navigationStore.getState().userInfo;

  /** Shows an error if the other address must be bound first. */
  const mayBind = (kind: AddressKind): boolean => {
    const other = kind === 'email' ? 'phone' : 'email';
    if (allowsSingleAddress || user()?.[other]) return true;
    showError(`请先绑定${NAMES[other]}`);
    return false;
  };

  const store = createStore<AddressState>((set, get) => {
    /** Identifies the open form, as it may be closed and another one opened during a request. */
    let form = 0;
    const openForm = (initialState: Partial<AddressState>) => {
      form += 1;
      codes.reset();
      set({ ...CLOSED, ...initialState });
    };
    const newAddress = () => {
      const { kind, address } = get();
      if (kind === 'email') return address.replace(/\s/g, '');
      const phone = cleanPhoneText(address);
      return phone && `+86${phone}`;
    };

    async function bind(kind: AddressKind): Promise<boolean> {
      const address = newAddress();
      const response = await bindAccount({ type: kind, [kind]: address, otp: get().code });
      // The user record may format a number differently.
      const normalize = kind === 'phone' ? cleanPhoneText : (text: string) => text.toLowerCase();
      const isBound = await isApplied(
        response,
        access,
        (updatedUser) => normalize(updatedUser[kind] ?? '') === normalize(address),
      );
      if (!isBound) showFailure(response, '绑定账号失败');
      return isBound;
    }
    async function unbind(): Promise<boolean> {
      const { user_id, email } = user() ?? {};
      if (!user_id || !email) {
        showError('用户信息不完整');
        return false;
      }
      const response = await unbindEmail(user_id, { email, otp: get().code });
      const isUnbound = await isApplied(response, access, (updatedUser) => !updatedUser.email);
      if (isUnbound)
        showGlobalToast(
          (response.error === undefined && response.data?.message) || '邮箱解绑成功',
          'success',
        );
      else showFailure(response, '解绑失败');
      return isUnbound;
    }
    async function confirmPhone(isOpen: () => boolean): Promise<void> {
      const phone = user()?.phone;
      if (!phone) return showError('未绑定手机号');
      const response = await verifyCustomOtp({ type: 'phone', phone, otp: get().code });
      if (!isOpen()) return;
      if (response.error === undefined) {
        openForm({ kind: 'phone', step: 'new' });
        showGlobalToast('验证成功，请输入新手机号', 'success');
        return;
      }
      showFailure(response, '验证码校验失败');
      set({ codeError: failureText(response, '验证码错误') });
    }

    return {
      ...CLOSED,
      open(kind) {
        const isBound = Boolean(user()?.[kind]);
        // Checked first, as confirming the old number would otherwise be useless.
        if (kind === 'phone' && isBound && !mayBind('phone')) return;
        openForm({ kind, step: isBound ? 'bound' : 'new' });
      },
      close: () => openForm({}),
      setAddress(address) {
        // The countdown belongs to the previous address.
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
        if (step === 'new' && !newAddress()) return showError('请填写完整信息');
        if (code.length !== OTP_LENGTH) return;
        const ownForm = form;
        const isOpen = () => ownForm === form;
        const address = newAddress();
        set({ isSubmitting: true, codeError: '' });
        if (kind === 'phone' && step === 'bound') await confirmPhone(isOpen);
        else {
          const isChanged = step === 'new' ? await bind(kind) : await unbind();
          if (isChanged) await changeUserInfo(navigationStore, { [kind]: step === 'new' ? address : null });
          if (isChanged && isOpen()) get().close();
        }
        if (isOpen()) set({ isSubmitting: false });
      },
    };
  });
  const codes = createCodeRequest((wait) => store.setState({ wait }));
  return store;
}
