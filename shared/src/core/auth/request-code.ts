import { RESEND_SECONDS } from '@/platform/time/countdown';
import type { ApiResult } from '../http/api-result';
import { sendChange, type ChangeOptions } from '../http/change';
import { GATEWAY_TIMEOUT } from '../http/lost-response';
import { unansweredRequests } from '../http/unanswered-requests';
import type { AuthData } from '../session/auth-data';

/** The service has sent a code to this address less than a minute ago. */
const TOO_SOON = 429;
/** Not an error: the user needs the field for the code, which usually arrives. */
const PERHAPS_SENT = {
  data: undefined,
  status: 202,
  notice: '验证码可能已经发出，请留意查收；如果没收到，请稍后重新获取',
};

/** Whether no response of the service has arrived. */
const isUnanswered = ({ status, data }: ApiResult): boolean =>
  status === GATEWAY_TIMEOUT || (status === 500 && data === undefined);

export type CodeResult = ApiResult & {
  /** Until another code can be requested. */
  waitSeconds: number;
  /** Is shown instead of a success if it is unknown whether the code was sent. */
  notice?: string;
};

/** Requests a verification code, but not a second one while the first may still arrive, also after a reload. */
export async function requestCode(
  path: string,
  body: object,
  options: Pick<ChangeOptions<unknown>, 'isPublic' | 'token'>,
): Promise<CodeResult> {
  const ms = RESEND_SECONDS * 1000;
  const { token, until, isRepeated } = unansweredRequests.beginOne(`code ${path}`, JSON.stringify(body), {
    ms,
  });
  if (isRepeated)
    return { ...PERHAPS_SENT, waitSeconds: Math.min(RESEND_SECONDS, Math.ceil((until - Date.now()) / 1000)) };
  const response = await sendChange('POST', path, body, 'followed', options);
  // Without a network, nothing has been sent.
  if (isUnanswered(response) && navigator.onLine) {
    unansweredRequests.keep(token, 0, { ms });
    return { ...PERHAPS_SENT, waitSeconds: RESEND_SECONDS };
  }
  unansweredRequests.forget(token);
  const isSent = response.error === undefined || response.status === TOO_SOON;
  return { ...response, waitSeconds: isSent ? RESEND_SECONDS : 0 };
}

/** With the given session's token, or the stored one. */
export const requestCodeWith = (path: string, body: object, session?: AuthData | null): Promise<CodeResult> =>
  requestCode(path, body, { token: session?.accessToken });
