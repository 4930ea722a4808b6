import { expect, it } from 'vitest';
import { testService } from '../../../../service/testing';
import { acceptCardImages } from './card-images';
import { uploadBackgroundCheckCardFiles } from './upload-cards';

const service = testService({ as: 'complete' });
const image = (fileName: string, type: string) => ({
  uri: 'blob:http://page.test/1',
  fileName,
  type,
  fileSize: 1,
  file: new File(['x'], fileName, { type }),
});

const key = (at: number, ending: string) =>
  expect.stringMatching(
    new RegExp(
      String.raw`^chat-image/u-complete/background-check/(\d+)/chat-file-\1-${at}-[a-z\d]{8}\.${ending}$`,
    ),
  ) as string;

it('stores the images of a batch in one folder with their type as extension', async () => {
  const cards = [
    image(' Karte.JPEG', 'application/octet-stream'),
    image('scan', 'image/png'),
    image(' ', ''),
  ];
  const { data } = await uploadBackgroundCheckCardFiles(cards, 'u-complete');
  expect(data).toEqual([
    { key: key(0, 'jpeg'), mime_type: 'image/jpeg', origin_file_name: 'Karte.JPEG' },
    { key: key(1, 'png'), mime_type: 'image/png', origin_file_name: 'scan' },
    { key: key(2, 'jpg'), mime_type: 'image/jpeg' },
  ]);
});

it('stops at the first failed upload; a retry skips images already uploaded', async () => {
  const cards = ['a.png', 'b.png', 'c.png'].map((name) => image(name, 'image/png'));
  const upload = async (images: typeof cards) => {
    const requestsBefore = service.requests.length;
    const response = await uploadBackgroundCheckCardFiles(images, 'u-complete');
    return { ...response, requestCount: service.requests.length - requestsBefore };
  };
  await upload(cards.slice(0, 1));
  service.faults.add({ path: '/*', status: 503, times: 1 });
  expect(await upload(cards)).toMatchObject({ error: '上传失败，状态码: 503', requestCount: 1 });
  expect(await upload(cards)).toMatchObject({
    data: cards.map(({ fileName }) => ({ origin_file_name: fileName })),
    requestCount: 2,
  });
});

it('accepts JPG and PNG images, also those without a type', () => {
  const images = [image('a.JPG', ''), image('b', 'image/png'), image('c.gif', 'image/gif'), image('d', '')];
  const { accepted, problems } = acceptCardImages([], images);
  expect(accepted.map(({ fileName }) => fileName)).toEqual(['a.JPG', 'b']);
  expect(problems).toEqual(['仅支持 JPG / PNG']);
});
