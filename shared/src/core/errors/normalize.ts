/** The common form of all errors: exceptions, texts and responses of the service. */
export interface NormalizedError {
  status?: number;
  code?: number;
  /** Texts that may be shown to the user, by preference. */
  candidates: string[];
  name?: string;
  message?: string;
  cancelled: boolean;
  offline: boolean;
}

const TEXT_KEYS = ['description', 'message', 'error', 'msg', 'detail', 'errorMessage', 'reason'];
const CANCELLATIONS = new Set(['已取消', '请求已取消', 'cancelled', 'canceled']);

type Fields = Record<string, unknown>;
const fieldsOf = (value: unknown): Fields | undefined =>
  typeof value === 'object' && value !== null ? (value as Fields) : undefined;
const textIfAny = (value: unknown): string | undefined => (typeof value === 'string' ? value : undefined);
const integerOf = (value: unknown): number | undefined =>
  typeof value === 'number' && Number.isFinite(value) ? Math.trunc(value) : undefined;
const statusOf = (value: unknown): number | undefined => {
  const status = integerOf(value);
  return status !== undefined && status >= 100 && status <= 599 ? status : undefined;
};

export const isCancellation = (name?: string, text?: string): boolean =>
  name === 'AbortError' || CANCELLATIONS.has((text ?? '').trim().toLowerCase());

const isOffline = (): boolean =>
  typeof navigator !== 'undefined' && 'onLine' in navigator && !navigator.onLine;

function readableTexts(record: Fields): string[] {
  return [record, fieldsOf(record['data']), fieldsOf(record['details'])].flatMap((part) =>
    TEXT_KEYS.map((key) => textIfAny(part?.[key])?.trim() ?? '').filter(Boolean),
  );
}

export function normalize(error: unknown): NormalizedError {
  const offline = isOffline();
  if (typeof error === 'string') {
    const message = error.trim();
    return { candidates: message ? [message] : [], message, cancelled: false, offline };
  }
  const record = fieldsOf(error);
  if (!record) return { candidates: [], cancelled: false, offline };
  const data = fieldsOf(record['data']);
  const name = textIfAny(record['name']);
  const errorText = textIfAny(record['error']);
  const status = statusOf(record['status']) ?? statusOf(data?.['status']);
  return {
    status,
    code: integerOf(record['code']) ?? integerOf(record['errorCode']) ?? integerOf(data?.['code']),
    candidates: readableTexts(record),
    name,
    message: textIfAny(record['message']) ?? errorText,
    cancelled: record['cancelled'] === true || status === 499 || isCancellation(name, errorText),
    offline,
  };
}
