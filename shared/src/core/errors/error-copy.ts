export type ErrorKind =
  | 'cancelled'
  | 'offline'
  | 'timeout'
  | 'network'
  | 'server'
  | 'unauthorized'
  | 'forbidden'
  | 'not_found'
  | 'conflict'
  | 'rate_limited'
  | 'validation'
  | 'business'
  | 'unknown';

export const ERROR_COPY: Record<Exclude<ErrorKind, 'cancelled' | 'business'>, string> = {
  offline: '网络连接不可用，请检查网络后重试',
  timeout: '请求超时，请稍后重试',
  network: '网络异常，请稍后重试',
  server: '服务暂时不可用，请稍后重试',
  unauthorized: '登录状态已失效，请重新登录',
  forbidden: '没有权限执行此操作',
  not_found: '内容不存在或已被删除',
  conflict: '操作冲突，请刷新后重试',
  rate_limited: '操作太频繁，请稍后再试',
  validation: '填写内容有误，请检查后重试',
  unknown: '操作失败，请稍后重试',
};

export const RETRYABLE_KINDS: ReadonlySet<ErrorKind> = new Set<ErrorKind>([
  'offline',
  'timeout',
  'network',
  'server',
  'conflict',
  'rate_limited',
  'unknown',
]);
export const SILENT_KINDS: ReadonlySet<ErrorKind> = new Set<ErrorKind>(['cancelled', 'unauthorized']);
