import { NAVIGATION_ROUTES } from './paths';
import { getRawPathFromWindow } from './web-path';

const REPORT = new RegExp(`${NAVIGATION_ROUTES.KNOWLEDGE_BASE_REPORT}/([^/?#]+)`);

/** The file that the address asks the report page to show. */
export function readReportFileIdFromPath(): string | null {
  const id = REPORT.exec(getRawPathFromWindow())?.[1];
  if (id === undefined) return null;
  try {
    return decodeURIComponent(id);
  } catch {
    // Written by hand: then the id is just what stands there.
    return id;
  }
}
