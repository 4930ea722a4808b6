/** What is open of a company, by its tab: one each in a panel. All begin with the company's own. */
export const companyDetailTabKey = (companyId: number): string => `company-${companyId}`;
export const analysisTabKey = (companyId: number, chatId: string): string =>
  `company-${companyId}-chat-${chatId}`;
export const companyReportTabKey = (companyId: number, fileId: string): string =>
  `company-${companyId}-report-${fileId}`;
