const PICTURES: ReadonlyMap<string, string> = new Map(
  Object.entries({
    PDF: 'pdf',
    CSV: 'csv',
    'DOCX DOC': 'docx',
    'PPTX PPT': 'pptx',
    RTF: 'rtf',
    HTML: 'html',
    'MD MARKDOWN': 'md',
    TXT: 'txt',
    'XLSX XLS': 'xlsx',
    TEN: 'tendata',
  }).flatMap(([extensions, picture]) =>
    extensions.split(' ').map((extension): [string, string] => [extension, picture]),
  ),
);

/** Returns a file's icon as a path below the client's images. */
export const getFileIcon = (extension: string): string =>
  `file/${PICTURES.get(extension.toUpperCase()) ?? 'txt'}.png`;
