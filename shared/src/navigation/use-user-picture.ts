import { useState } from 'react';
import { useNavigationContext } from './navigation-context';

/** The user's picture, for an `img`; null without one, or when it cannot be drawn. */
export function useUserPicture(): { src: string; onError: () => void } | null {
  const src = useNavigationContext((state) => state.avatarBlobUrl);
  const [broken, setBroken] = useState<string | null>(null);
  return src && src !== broken ? { src, onError: () => setBroken(src) } : null;
}
