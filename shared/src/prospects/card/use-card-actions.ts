import { useRef, useState } from 'react';
import { FIND_CONTACTS, WRITE_MAILS } from '@/conversation/company-prompts';
import { buildCompanyBasicQuote } from '@/conversation/company-quote';
import { useAuthContext } from '@/core/auth';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { showGlobalErrorNotice, useIsPhone, useToast } from '@/design/theme';
import { useCompanyDialogs } from '../grouping/CompanyDialogsProvider';
import type { GroupKind } from '../grouping/props';
import { leaveGroup, movedElsewhereText } from '../grouping/leave-group';
import { triggerProspectGroupCountsChanged } from '../rules/group-counts';
import { isOwnCompany } from '../rules/rights';
import { useExportRight } from '../rules/use-export-right';
import { useCustomerStore } from '../store/store';
import type { CompanyBasicCardProps } from './props';
import { rowValues } from './row-values';

interface ChatAction {
  presetMessage?: string;
  otherwise: (() => void) | undefined;
}

/** State and actions of a company's row. */
export function useCardActions(props: CompanyBasicCardProps) {
  const { company, readOnly = false, presentAsDeleted: isDeleted = false, inChatCard = false } = props;
  const { onOpenDetail, onOpenChatComposer, onQuoteFollowUp } = props;
  const store = useCustomerStore();
  const toast = useToast();
  const openExternalUrl = useOpenExternalUrl();
  const { openTags, openGroup } = useCompanyDialogs();
  const userId = useAuthContext(({ authData }) => authData?.userId);
  const exportRight = useExportRight();
  const isPhone = useIsPhone();
  const [isUnfolded, setIsUnfolded] = useState(false);
  const [isMenuOpen, setIsMenuOpen] = useState(false);
  const isBusy = useRef(false);

  const values = rowValues(company);
  const opensProfile =
    isPhone || props.openDetailOnPress === true || (props.shortViewport === true && !!onOpenDetail);
  const pool = company.outreach_agent;
  const poolBlockReason = pool ? '已在智能触达池中，无需重复加入' : values.poolBlockReason;

  /** Ignores further presses while an action is running. */
  async function runExclusive(work: () => Promise<void>) {
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      await work();
    } finally {
      isBusy.current = false;
    }
  }
  const markAsRead = () => store.getState().markCompanyAsRead(company.id);

  function toggleSelected() {
    if (!props.selectionBlockReason) store.getState().toggleCompanySelected(company.id);
  }
  function openProfile() {
    if (isDeleted) return;
    onOpenDetail?.(company);
    if (!company.is_read && !readOnly) void markAsRead();
  }
  function press() {
    if (props.selectOnCardPress && props.selectionMode) return toggleSelected();
    if (isDeleted) return;
    // Opened first: after waiting for the request it could replace a company opened since.
    if (opensProfile) onOpenDetail?.(company);
    else setIsUnfolded((isOpen) => !isOpen);
    if (!company.is_read && !readOnly) void markAsRead().then(() => props.onCompanyOpened?.(company));
  }

  /** Returns a callback that quotes the company in a chat, or calls `otherwise`; undefined if neither is possible. */
  function chatAction({ presetMessage, otherwise }: ChatAction) {
    const quoteInChat =
      onOpenChatComposer &&
      (() =>
        onOpenChatComposer({
          quotes: [buildCompanyBasicQuote(company)],
          forceNewChat: !inChatCard,
          ...(presetMessage !== undefined && { presetMessage }),
        }));
    const ask = quoteInChat ?? otherwise;
    if (!ask) return undefined;
    return () => {
      ask();
      if (!company.is_read) void markAsRead();
    };
  }
  const quote = onQuoteFollowUp && (() => onQuoteFollowUp(company));
  const followUp = chatAction({ otherwise: quote });
  const primary = values.hasVerifiedEmail
    ? {
        label: '定制开发信',
        run: chatAction({ presetMessage: WRITE_MAILS, otherwise: props.onCustomizeEmail }),
      }
    : { label: '补联系人', run: chatAction({ presetMessage: FIND_CONTACTS, otherwise: quote }) };

  const leaveSeaGroup = () =>
    runExclusive(async () => {
      const group = company.sea_groups?.[0];
      if (!group) return;
      const response = await leaveGroup(group.id, [company.id]);
      if (response.error !== undefined) return showGlobalErrorNotice(response, { fallback: '退出公海失败' });
      const [moved] = response.data.movedElsewhere;
      store.getState().patchCompany(company.id, { sea_groups: moved?.sea_groups ?? [] });
      triggerProspectGroupCountsChanged();
      if (moved) toast.warning(movedElsewhereText(moved));
      else toast.success(`已退出「${group.name}」`);
    });
  function joinPool() {
    if (poolBlockReason) toast.error(`无法加入触达：${poolBlockReason}`);
    else openGroup(company, 'pool');
  }
  async function exportCompany() {
    if (!(await exportRight.check(exportCompany))) return;
    if ((await store.getState().exportSelectedCompanies([company.id])) === false)
      toast.error('导出失败，请稍后重试');
  }
  function openSite() {
    const { href, unreachable } = values.website;
    if (href) (props.onOpenExternalLink ?? openExternalUrl)(href, { unreachable });
  }

  return {
    company,
    values,
    isDeleted,
    /** Also for colleagues' companies, whose tags an administrator can change. */
    canOrganize: !readOnly && !isDeleted,
    isUnfolded: isUnfolded && !opensProfile,
    isMenuOpen,
    setIsMenuOpen,
    hasOwnerActions: !readOnly && !isDeleted && isOwnCompany(company, userId),
    isInSeaGroup: !!company.sea_groups?.length,
    isInPool: !!pool,
    poolBlockReason,
    lifecycle: props.lifecycleAction,
    /** The recommended next step, the first entry of the menu. */
    primary,
    press,
    toggleSelected,
    openProfile,
    followUp,
    leaveSeaGroup,
    joinPool,
    openSite,
    exportCompany: exportRight.isOffered ? exportCompany : undefined,
    openTags: () => openTags(company),
    openGroup: (kind?: GroupKind) => openGroup(company, kind),
  };
}

export type CardActions = ReturnType<typeof useCardActions>;
