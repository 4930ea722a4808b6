import { NAVIGATION_ROUTES } from './paths';
import { getRawPathFromWindow } from './web-path';

const REPORT = new RegExp(`${NAVIGATION_ROUTES.KNOWLEDGE_BASE_REPORT}/([^/?#]+)`);

/** Returns the id of the file that the report page's address names. */
export function readReportFileIdFromPath(): string | null {
  const id = REPORT.exec(getRawPathFromWindow())?.[1];
  if (id === undefined) return null;
  try {
    return decodeURIComponent(id);
  } catch {
    // An invalid escape in a hand-written address: the id is used as it is.
    return id;
  }
}
