/** Decodes a run of IMAP's base64, which uses a comma for the slash and contains UTF-16. */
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

/** Decodes a folder's name from modified UTF-7; returns malformed parts as they are. */
export const decodeImapUtf7 = (name: string): string =>
  name === 'INBOX' ? '收件箱' : name.replaceAll(/&([^-]*)-/g, readRun);
