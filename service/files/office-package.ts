import { zip, type Entry } from './zip';

export const XML_DECLARATION = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';
export const OFFICE = 'http://schemas.openxmlformats.org';

/** Characters that are invalid in XML; a single one would make the whole document unreadable. */
// oxlint-disable-next-line no-control-regex
const FORBIDDEN = /[\u0000-\u0008\u000B\u000C\u000E-\u001F\uFFFE\uFFFF]/g;

/** Packs the files of a Word or Excel document; `contentTypes` lists the types of its parts, `main` is its start. */
export const packOffice = (contentTypes: string, main: string, files: Entry[]): Uint8Array =>
  zip([
    {
      name: '[Content_Types].xml',
      content: `${XML_DECLARATION}<Types xmlns="${OFFICE}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="application/xml"/><Default Extension="jpeg" ContentType="image/jpeg"/>${contentTypes}</Types>`,
    },
    {
      name: '_rels/.rels',
      content: `${XML_DECLARATION}<Relationships xmlns="${OFFICE}/package/2006/relationships"><Relationship Id="r1" Type="${OFFICE}/officeDocument/2006/relationships/officeDocument" Target="${main}"/></Relationships>`,
    },
    ...files.map(({ name, content }) => ({
      name,
      content: typeof content === 'string' ? content.replaceAll(FORBIDDEN, '') : content,
    })),
  ]);
export const contentType = (name: string, type: string) =>
  `<Override PartName="/${name}" ContentType="application/vnd.openxmlformats-officedocument.${type}+xml"/>`;
