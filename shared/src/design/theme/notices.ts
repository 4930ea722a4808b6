import { toUserMessage } from '@/core/errors';
import { currentSession } from '@/core/session/current-session';
import { Toast, type ToastAction, type ToastType } from '@/platform/toast';

const DEFAULT_TIMEOUT = 5000;
/** Toasts with a button stay longer. */
const ACTIONABLE_TOAST_TIMEOUT = 9000;

/** Shows a toast, but none for what ends because the user signs out: he would read that his session has expired. */
export function showGlobalToast(
  text: string,
  type: ToastType = 'info',
  duration?: number,
  action?: ToastAction,
): void {
  if (currentSession().hasEnded) return;
  const visibilityTime = duration ?? (action ? ACTIONABLE_TOAST_TIMEOUT : DEFAULT_TIMEOUT);
  Toast.show({ type, text1: text, visibilityTime, ...(action ? { props: { action } } : {}) });
}

export interface ErrorNoticeOptions {
  /** Text for errors without a user-readable message. */
  fallback?: string | undefined;
  action?: ToastAction;
  /** Adds a "重试" button; takes precedence over `action`. */
  onRetry?: () => unknown;
  timeout?: number;
}

/** Shows the user message of an error as a toast. Cancelled requests and expired sessions show nothing. */
export function showGlobalErrorNotice(error: unknown, options: ErrorNoticeOptions = {}): void {
  const { message, silent } = toUserMessage(error, { fallback: options.fallback });
  if (silent) return;
  const { onRetry } = options;
  const button = onRetry ? { label: '重试', onPress: onRetry } : options.action;
  const action = button && {
    label: button.label,
    onPress: () => {
      Toast.hide();
      button.onPress();
    },
  };
  showGlobalToast(message, 'error', options.timeout, action);
}

const showWithType = (type: ToastType) => (text: string) => showGlobalToast(text, type);
const notices = {
  showToast: showGlobalToast,
  showSuccess: showWithType('success'),
  showError: showWithType('error'),
  showWarning: showWithType('warning'),
  showInfo: showWithType('info'),
  showErrorNotice: showGlobalErrorNotice,
  success: showWithType('success'),
  error: showWithType('error'),
  warning: showWithType('warning'),
  info: showWithType('info'),
};

/** Toast functions for components; stable across renders. */
export const useToast = () => notices;
