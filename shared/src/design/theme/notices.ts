import { toUserMessage } from '@/core/errors';
import { Toast, type ToastAction, type ToastType } from '@/platform/toast';

const DEFAULT_TIMEOUT = 5000;
/** A notice with a button stays until it can be read and answered. */
const ACTIONABLE_TOAST_TIMEOUT = 9000;

export function showGlobalToast(
  text: string,
  type: ToastType = 'info',
  duration?: number,
  action?: ToastAction,
): void {
  const visibilityTime = duration ?? (action ? ACTIONABLE_TOAST_TIMEOUT : DEFAULT_TIMEOUT);
  Toast.show({ type, text1: text, visibilityTime, ...(action ? { props: { action } } : {}) });
}

export interface ErrorNoticeOptions {
  /** Text for an error that has none a user could read. */
  fallback?: string | undefined;
  action?: ToastAction;
  /** Offers "重试"; wins over `action`. */
  onRetry?: () => unknown;
  timeout?: number;
}

/** Says what went wrong, in the user's words. A cancelled request and a lost session say nothing here. */
export function showGlobalErrorNotice(error: unknown, options: ErrorNoticeOptions = {}): void {
  const { message, silent } = toUserMessage(error, { fallback: options.fallback });
  if (silent) return;
  const { onRetry } = options;
  const chosen = onRetry ? { label: '重试', onPress: onRetry } : options.action;
  const action = chosen && {
    label: chosen.label,
    onPress: () => {
      Toast.hide();
      chosen.onPress();
    },
  };
  showGlobalToast(message, 'error', options.timeout, action);
}

const short = (type: ToastType) => (text: string) => showGlobalToast(text, type);
const notices = {
  showToast: showGlobalToast,
  showSuccess: short('success'),
  showError: short('error'),
  showWarning: short('warning'),
  showInfo: short('info'),
  showErrorNotice: showGlobalErrorNotice,
  success: short('success'),
  error: short('error'),
  warning: short('warning'),
  info: short('info'),
};

/** The notices for components; always the same functions. */
export const useToast = () => notices;
