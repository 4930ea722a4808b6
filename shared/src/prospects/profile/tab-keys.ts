/** Keys of a company's tabs. All start with the key of its profile. */
export const companyDetailTabKey = (companyId: number): string => `company-${companyId}`;
export const analysisTabKey = (companyId: number, chatId: string): string =>
  `company-${companyId}-chat-${chatId}`;
export const companyReportTabKey = (companyId: number, fileId: string): string =>
  `company-${companyId}-report-${fileId}`;
