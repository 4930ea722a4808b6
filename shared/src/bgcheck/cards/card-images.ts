import type { ComposerAsset } from '@/design/values/attachments';

export const CARD_IMAGE_LIMIT = 16;
export const CARD_IMAGE_MAX_MB = 5;
const CARD_IMAGE_MAX_BYTES = CARD_IMAGE_MAX_MB * 1024 * 1024;

/** Some systems report no type. */
const isBusinessCardImage = ({ type, fileName }: ComposerAsset): boolean =>
  /^image\/(?:jpe?g|png)$/i.test(type ?? '') || /\.(?:jpe?g|png)$/i.test(fileName);

const isSameFile = (one: File, other: File): boolean =>
  one.name === other.name && one.size === other.size && one.lastModified === other.lastModified;

export const toImage = (file: File): ComposerAsset => ({
  uri: URL.createObjectURL(file),
  fileName: file.name,
  type: file.type,
  fileSize: file.size,
  file,
});
/** Delayed, since a closing dialog still shows the images. */
export const releaseImages = (images: readonly ComposerAsset[]) =>
  setTimeout(() => {
    for (const { uri } of images) URL.revokeObjectURL(uri);
  }, 1000);

/** Selects the images that can be added to those already chosen. `problems` says why others cannot. */
export function acceptCardImages(chosen: readonly ComposerAsset[], added: readonly ComposerAsset[]) {
  const accepted: ComposerAsset[] = [];
  const problems = new Set<string>();
  for (const image of added) {
    if (chosen.length + accepted.length >= CARD_IMAGE_LIMIT) {
      problems.add(`单次最多上传 ${CARD_IMAGE_LIMIT} 张名片`);
      break;
    }
    // The same picture could be paid for twice.
    if ([...chosen, ...accepted].some((other) => isSameFile(other.file, image.file))) continue;
    if (!isBusinessCardImage(image)) problems.add('仅支持 JPG / PNG');
    else if (image.fileSize > CARD_IMAGE_MAX_BYTES) problems.add(`单张图片不能超过 ${CARD_IMAGE_MAX_MB}MB`);
    else accepted.push(image);
  }
  return { accepted, problems: [...problems] };
}
