import { useState } from 'react';
import { FittedImage } from './FittedImage';
import { PictureButton, PictureFailure } from './PictureButton';

export const PICTURE_HEIGHT = 420;

/** An image from the web. */
export function KbRemoteImage({ url, alt }: { url: string; alt: string }) {
  const [failedUrl, setFailedUrl] = useState<string | null>(null);
  if (failedUrl === url) return <PictureFailure name={alt || url} />;
  return (
    <PictureButton src={url} alt={alt}>
      <FittedImage src={url} alt={alt} maxHeight={PICTURE_HEIGHT} onError={() => setFailedUrl(url)} />
    </PictureButton>
  );
}
