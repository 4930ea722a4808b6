import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { LETTERS } from './foreign-mails/letters';
import { NEWSLETTERS } from './foreign-mails/newsletters';
import { RichTextEditor } from './RichTextEditor';

function Editor({ mail }: { mail: string }) {
  const [value, setValue] = useState(mail);
  return (
    <div data-stored={value}>
      <RichTextEditor value={value} onChange={setValue} />
    </div>
  );
}

/** `node tools/edited-mails.mjs` types a letter into each of them and compares how they look before and after. */
const gallery: GalleryEntry = {
  title: '其他程序写的邮件',
  wide: true,
  states: Object.fromEntries(
    Object.entries({ ...LETTERS, ...NEWSLETTERS }).map(([name, mail]) => [
      name,
      <Editor key={name} mail={mail} />,
    ]),
  ),
};
export default gallery;
