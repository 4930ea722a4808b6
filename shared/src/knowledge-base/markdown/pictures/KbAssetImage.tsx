import { useEffect, useState } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { Spinner } from '@/design/controls/loading';
import { pictureAddress } from '@/platform/files/picture-address';
import { getKnowledgeBaseAsset } from '../../api/asset';
import type { KbAssetImageProps } from '../props';
import { FittedImage } from './FittedImage';
import { PICTURE_HEIGHT } from './KbRemoteImage';
import { PictureButton, PictureFailure } from './PictureButton';
import styles from './pictures.module.css';

/** An image stored in the knowledge base, loaded from `remoteSrc` or, without one or after it failed, from the service. */
export const KbAssetImage = (props: KbAssetImageProps) => (
  <Picture key={`${props.path} ${props.remoteSrc ?? ''}`} {...props} />
);

function Picture({
  path,
  alt,
  remoteSrc,
  maxHeight = PICTURE_HEIGHT,
  allowUpscale,
  previewable = false,
}: KbAssetImageProps) {
  const [src, setSrc] = useState(remoteSrc || null);
  const [usesService, setUsesService] = useState(!remoteSrc);
  const [failed, setFailed] = useState(false);

  const reading = useReading(
    usesService ? ['knowledge base', 'picture', path] : null,
    async () => {
      const data = await getKnowledgeBaseAsset(path);
      return data ? { data, status: 200 } : { error: 'unreadable', status: 500 };
    },
    { discardOnClose: true },
  );
  const { failure } = reading;
  const file = loadedData(reading);
  useEffect(() => {
    if (!file) return;
    const address = pictureAddress(file);
    void address.then(setSrc);
    return () => void address.then((created) => URL.revokeObjectURL(created));
  }, [file]);

  if (failed || (failure && !src)) return <PictureFailure name={alt || path} />;
  if (!src)
    return (
      <span className={styles['loading']} role="status">
        <Spinner />
        正在加载图片…
      </span>
    );
  const handleError = () => {
    if (usesService) return setFailed(true);
    setSrc(null);
    setUsesService(true);
  };
  const image = <FittedImage {...{ src, alt, maxHeight, allowUpscale }} onError={handleError} />;
  return previewable ? (
    <PictureButton src={src} alt={alt}>
      {image}
    </PictureButton>
  ) : (
    image
  );
}
