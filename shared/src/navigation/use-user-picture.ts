import { useState } from 'react';
import { useNavigationContext } from './navigation-context';

/** Returns the `img` props of the user's picture, or null if there is none or it cannot be displayed. */
export function useUserPicture(): { src: string; onError: () => void } | null {
  const src = useNavigationContext((state) => state.avatarBlobUrl);
  const [broken, setBroken] = useState<string | null>(null);
  return src && src !== broken ? { src, onError: () => setBroken(src) } : null;
}
