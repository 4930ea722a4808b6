/** Fills a page or a panel until its code has been fetched. The page's HTML holds the same before any script runs. */
export const WaitingArea = () => <div className="sw-waiting" role="status" aria-label="加载中..." />;
