import { useState } from 'react';
import { countryCodeToEmoji, countryFlagMap } from '../data/countries';

/** A country's flag, 16 px wide: the image, or an emoji if it is missing. The name is beside it. */
export function CountryFlag({ code }: { code: string | null | undefined }) {
  const trimmedCode = code?.trim() ?? '';
  const address = countryFlagMap[trimmedCode.toLowerCase()];
  const [failed, setFailed] = useState<string>();
  const emoji = countryCodeToEmoji(trimmedCode);
  // An empty element would still shift the name.
  if (!address || failed === address) return emoji ? <span aria-hidden>{emoji}</span> : null;
  return (
    <img
      src={address}
      alt={trimmedCode}
      width={16}
      height={16}
      style={{ objectFit: 'contain', verticalAlign: '-3px' }}
      onError={() => setFailed(address)}
    />
  );
}
