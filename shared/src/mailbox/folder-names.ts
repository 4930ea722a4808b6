/** The base64 of IMAP, where a comma stands for the slash, as UTF-16. */
function readRun(run: string, encoded: string): string {
  if (!encoded) return '&';
  try {
    const bytes = atob(encoded.replaceAll(',', '/'));
    if (!bytes || bytes.length % 2) return run;
    return bytes.replaceAll(/[^]{2}/g, (pair) =>
      String.fromCharCode(pair.charCodeAt(0) * 256 + pair.charCodeAt(1)),
    );
  } catch {
    return run;
  }
}

/** A folder's name in modified UTF-7 as people read it. What is malformed stays as it came. */
export const decodeImapUtf7 = (name: string): string =>
  name === 'INBOX' ? '收件箱' : name.replaceAll(/&([^-]*)-/g, readRun);
