import type { ComposerQuote } from '@/conversation/types';

interface Company {
  id: number;
  display_name?: string | null;
  domain?: string | null;
}

export const buildCompanyBasicQuote = ({ id, display_name, domain }: Company): ComposerQuote => ({
  type: 'company_basic',
  id,
  display_name: display_name?.trim() || domain?.trim() || '-',
});

export const isCompanyBasic = ({ type }: { type: string }): boolean => type === 'company_basic';
