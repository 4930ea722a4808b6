import { getFirstCharacter } from '@/design/values/first-character';
import { useUserPicture } from './use-user-picture';

/** Renders the user's picture, or the first character of the name. */
export function UserAvatar({ nickname, className }: { nickname: string; className: string | undefined }) {
  const picture = useUserPicture();
  return picture ? (
    <img className={className} {...picture} alt="" />
  ) : (
    <span className={className} aria-hidden>
      {getFirstCharacter(nickname)}
    </span>
  );
}
