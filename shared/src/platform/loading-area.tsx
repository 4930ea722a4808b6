/** Fills a page or panel while its code loads. The HTML of the page contains the same element until the scripts run. */
export const LoadingArea = () => <div className="sw-waiting" role="status" aria-label="加载中..." />;
