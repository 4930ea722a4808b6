/*
 * Chooses the Chinese text shown when a request of the knowledge base fails. The error text is
 * searched first for a turn that is still running; otherwise the machine-readable reason is looked
 * up in a map, with a general request to retry as the last resort. The raw error is not shown to
 * the user, so a reason missing from the map loses its detail.
 */
import type { KbFailure } from '../api/result';

/**
 * This and the next three texts are exported as well as used in the map, so changing one also
 * changes it for its importers.
 */
export const OFFLINE = '整理服务未连接；阅读不受影响，修改暂时不可用。';
export const UNAVAILABLE = '修改功能暂时不可用';
export const WRITER_HELD = '这个对话正被占用，稍后重试一次；一直这样请告诉管理员';
export const TURN_FAILED = '这一轮没处理成功，请重新发送';
/**
 * Texts shared by several reasons are constants, so that, for example, an archived and an unknown
 * session read the same. They must stay above the map, which reads them as the module loads.
 */
const SESSION_ENDED = '这个对话已经结束';
const FALLBACK = '请求没有完成，请稍后重试';
const BUILD_RUNNING = '正在整理中，完成后再补充';
const SERVICE_UNAVAILABLE = '整理服务暂时不可用，请稍后重试';
const SOURCE_MISSING = '原始资料不存在';
/**
 * Covers three reasons, for an address that is unreachable, not found or fails the preflight.
 */
const UNREACHABLE = '网站打不开，请检查地址';
const REDIRECT_ERROR = '网站重定向异常，请检查地址';

/** By reason. The service uses the same reasons for all requests of the knowledge base. */
const EDIT_ERROR_TEXT = new Map([
  ['runtime_offline', OFFLINE],
  ['edit_unavailable', UNAVAILABLE],
  ['edit_disabled', UNAVAILABLE],
  ['edit_session_unbound', '对话还没准备好'],
  ['edit_session_desynced', '对话需要重新同步，同步后再发'],
  ['edit_session_archived', SESSION_ENDED],
  ['edit_role_mismatch', '对话角色不对'],
  ['edit_archive_failed', '上一段对话没有关好'],
  ['edit_bind_conflict', '另一个页面刚开了新对话'],
  ['sandbox_unavailable', '这台机器暂时不能修改内容'],
  ['session/not-found', SESSION_ENDED],
  ['session_writer_held', WRITER_HELD],
  ['turn_failed', TURN_FAILED],
  ['invalid_argument', FALLBACK],
  ['kb_not_found', '这个企业还没有知识库'],
  ['kb_site_exists', '这个企业已经接入过该网站'],
  ['kb_already_exists', '这个企业已经接入过官网'],
  ['invalid_website_url', '网址格式不对，请输入像 https://www.example.com 这样的地址'],
  ['canonical_unreachable', UNREACHABLE],
  ['canonical_not_found', UNREACHABLE],
  ['canonical_preflight_failed', UNREACHABLE],
  ['canonical_loop', REDIRECT_ERROR],
  ['canonical_too_many_redirects', REDIRECT_ERROR],
  ['canonical_private_address', '不能接入内网或本机地址'],
  ['canonical_missing', '这个企业还没有接入官网'],
  ['login_required', '网站需要登录，暂不支持'],
  ['lock_held', BUILD_RUNNING],
  ['build_active', BUILD_RUNNING],
  ['llm_unavailable', SERVICE_UNAVAILABLE],
  ['worker_agent_unavailable', SERVICE_UNAVAILABLE],
  ['origin_forbidden', '请求来源不被允许，请从产品页面操作'],
  ['page_not_found', '这个页面不存在或已被删除'],
  ['path_not_found', SOURCE_MISSING],
  ['unresolved_source', SOURCE_MISSING],
  ['source_not_found', SOURCE_MISSING],
  ['upload_not_found', '上传已过期，请重新选择文件'],
  ['embed_unavailable', '语义检索暂不可用，已使用全文检索'],
  ['schema_version_unsupported', '知识库版本不兼容，请联系管理员'],
  ['invalid_tenant_id', '企业标识不正确，请刷新后重试'],
]);

/** The text for a failed request of the conversation. */
export function editErrorText({ error, reason }: KbFailure): string {
  // The service's text tells that a turn is still running, and whether the request would interrupt it.
  if (error.includes('上一轮还在跑'))
    return error.includes('插话')
      ? '这一轮还在生成，暂时不能中途插话，等它做完再发'
      : '这一轮还在生成，等它做完再发这一句';
  // Reached only if the error does not speak of a running turn, so that text wins over any reason.
  // A missing reason becomes the empty key, which the map does not hold, and gives the same
  // fallback as an unknown one.
  return EDIT_ERROR_TEXT.get(reason ?? '') ?? FALLBACK;
}
