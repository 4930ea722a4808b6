import type { CompanyChatLink, CompanyReportFile } from './company';

/** The chats that analysed a company, without deleted ones. */
export const filterValidCompanyChatLinks = (chats: unknown): CompanyChatLink[] =>
  Array.isArray(chats)
    ? ((chats as (CompanyChatLink | null)[]).filter((link) => link?.chat) as CompanyChatLink[])
    : [];

export const getCompanyChatLinkId = ({ chat_id, chat }: CompanyChatLink): string =>
  String(chat_id ?? chat?.id ?? '');

export const reportsOfLink = ({ files }: CompanyChatLink): CompanyReportFile[] =>
  Array.isArray(files) ? files : [];

export const getCompanyChatFileDisplayName = ({ id, meta }: CompanyReportFile): string =>
  meta?.file_name?.trim() || `Report ${id}`;
