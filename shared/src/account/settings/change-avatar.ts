import {
  generateUniquePath,
  updateUserInfo,
  uploadFile,
  validateFileSize,
  validateFileType,
  type ApiResult,
} from '@/core/http';
import { MAX_AVATAR_MB } from '@/navigation/slices/user';
import { isApplied, type AccountAccess } from '../security/account-access';

export const AVATAR_TYPES = ['image/jpeg', 'image/png', 'image/gif', 'image/webp'];
/** Some phones do not provide the file's type. */
const AVATAR_NAMES = /\.(?:jpe?g|png|gif|webp)$/i;

export const NOT_AN_IMAGE = '请选择图片文件（JPG、PNG、GIF、WebP）';

/** Returns why a file cannot be used as the avatar, if so. */
export function avatarError(file: File): string | undefined {
  if (!validateFileType(file, AVATAR_TYPES) && !AVATAR_NAMES.test(file.name)) return NOT_AN_IMAGE;
  if (!validateFileSize(file, MAX_AVATAR_MB)) return `图片大小不能超过 ${MAX_AVATAR_MB}MB`;
  return undefined;
}

/** Uploads the picture, sets it as the avatar and returns its path. The caller must update the user record. */
export async function changeAvatar(file: File, auth: AccountAccess['auth']): Promise<ApiResult<string>> {
  const user_id = auth.getState().authData?.userId ?? '';
  const path = generateUniquePath(file.name, user_id);
  const options = { cacheControl: '3600', upsert: true };
  const uploaded = await uploadFile({ bucket: 'avatars', path, file, options });
  if (uploaded.error !== undefined) return uploaded;
  const response = await updateUserInfo({ user_id, avatar: path });
  if (response.error !== undefined && !(await isApplied(response, { auth }, ({ avatar }) => avatar === path)))
    return response;
  return { data: path, status: 200 };
}
