import { getFirstCharacter } from '@/design/values/first-character';
import { useUserPicture } from './use-user-picture';

/** The user's picture; without one the first letter of the name. */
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
