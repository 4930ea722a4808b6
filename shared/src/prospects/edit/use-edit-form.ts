import { useMemo } from 'react';
import { useStore, type StoreApi } from 'zustand';
import { ChatContext } from '@/conversation/chat-context';
import { buildCompanyBasicQuote, isCompanyBasic } from '@/conversation/company-quote';
import { isUserReadableText } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { readBeforeAction } from '@/core/http/read-before-action';
import { useToast } from '@/design/theme';
import { onceFor } from '@/platform/once-for';
import { getProspectCompanyDetail, updateProspectCompany } from '../data/calls/companies';
import type { ProspectCompany } from '../data/company';
import { lockContacts } from '../data/contacts-lock';
import type { ProspectCompanyEditFormProps } from './props';
import { useCustomerStore } from '../store/store';
import { COMPANY_EDIT_MAX_CONTACTS, findEditErrors, type EditErrors } from './check';
import {
  draftsOf,
  keyContactDraftFromContact,
  type CompanyDrafts,
  type CompanyField,
  type ContactField,
} from './draft';
import { CHANGED_ELSEWHERE, CHECK_MARKED_FIELDS, companyEditErrorText, formErrors } from './save-errors';
import { useEditForms, type EditForm } from './use-edit-forms';
import { buildCompanyEditPayload } from './payload';
import { rebaseForm } from './rebase-form';

/** Whether an error belongs to a field or to an entry of it, such as "email_addresses.1". */
const isErrorOf = (field: string, key: string): boolean => key === field || key.startsWith(`${field}.`);

const withoutField = (errors: EditErrors, field: string): EditErrors => {
  const remaining = Object.entries(errors).filter(([key]) => !isErrorOf(field, key));
  return remaining.length === Object.keys(errors).length ? errors : Object.fromEntries(remaining);
};

/** The initial form of a company, until the user types. */
const initialForm = onceFor((company: ProspectCompany): EditForm => {
  const drafts = draftsOf(company);
  return { first: drafts, now: drafts, errors: {}, isSaving: false };
});

/** Bases the form on the newest company; what somebody else has changed too is told at its field. */
function onNewest(form: EditForm, company: ProspectCompany): EditForm {
  const { clashes, ...typed } = rebaseForm(form, company);
  return typed.now === form.now ? form : { ...form, ...typed, errors: { ...form.errors, ...clashes } };
}

/** Actions of one company's form. Their identity is stable, so that only the changed card renders again. */
function createFormActions(
  forms: StoreApi<Readonly<Record<string, EditForm | undefined>>>,
  company: ProspectCompany,
) {
  const current = () => {
    const form = forms.getState()[company.id];
    return form ? onNewest(form, company) : initialForm(company);
  };
  const write = (part: Partial<EditForm>) => forms.setState({ [company.id]: { ...current(), ...part } });
  const writeContacts = (contacts: CompanyDrafts['contacts']) =>
    write({ now: { ...current().now, contacts } });
  return {
    current,
    write,
    changeField(field: CompanyField, text: string) {
      const { now, errors } = current();
      write({
        now: { ...now, company: { ...now.company, [field]: text } },
        errors: withoutField(errors, field),
        banner: undefined,
      });
    },
    leaveField(field: CompanyField) {
      const { first, now, errors } = current();
      const others = withoutField(errors, field);
      const fieldErrors = Object.entries(findEditErrors(first, now)).filter(([key]) => isErrorOf(field, key));
      if (others !== errors || fieldErrors.length)
        write({ errors: { ...others, ...Object.fromEntries(fieldErrors) } });
    },
    changeContact(position: number, field: ContactField, text: string) {
      const { now, errors } = current();
      const draft = now.contacts[position];
      if (!draft) return;
      write({
        now: { ...now, contacts: now.contacts.with(position, { ...draft, [field]: text }) },
        errors: withoutField(errors, `contacts.${draft.clientKey}.${field}`),
        banner: undefined,
      });
    },
    removeContact: (position: number) => writeContacts(current().now.contacts.toSpliced(position, 1)),
    /** Returns the key of the new draft. */
    addContact(): string | undefined {
      const { contacts } = current().now;
      if (contacts.length >= COMPANY_EDIT_MAX_CONTACTS) return undefined;
      const clientKey = `new-${Date.now()}-${contacts.length}`;
      writeContacts([...contacts, { ...keyContactDraftFromContact({}, contacts.length), clientKey }]);
      return clientKey;
    },
  };
}
export type FormActions = ReturnType<typeof createFormActions>;

export function useEditForm({ company, onCancel, onSaved }: ProspectCompanyEditFormProps) {
  const { id } = company;
  const forms = useEditForms();
  const customers = useCustomerStore();
  const chats = ChatContext.useStoreApi();
  const toast = useToast();
  const openForm = useStore(forms, (all) => all[id]);
  const form = useMemo(
    () => (openForm ? onNewest(openForm, company) : initialForm(company)),
    [openForm, company],
  );
  const actions = useMemo(() => createFormActions(forms, company), [forms, company]);

  function close(leave: () => void) {
    forms.setState({ [id]: undefined });
    leave();
  }

  /** Shows the saved company everywhere, also where it is quoted in a composer. */
  function applySaved(saved: ProspectCompany): void {
    customers.getState().patchCompany(id, saved);
    const quote = buildCompanyBasicQuote(saved);
    chats
      .getState()
      .setComposerQuotes((quotes) =>
        quotes.map((other) => (isCompanyBasic(other) && other.id === id ? quote : other)),
      );
  }

  async function readNewest(): Promise<ApiResult<ProspectCompany>> {
    const response = await readBeforeAction(() => getProspectCompanyDetail(id));
    if (response.error !== undefined) return response;
    // An empty list means no contacts; a missing list means that the response does not include them.
    const key_contact = response.data.key_contact ?? company.key_contact ?? null;
    return { ...response, data: { ...company, ...response.data, key_contact } };
  }

  /** Sends the user's changes and closes the form. Returns whether fields have errors. */
  async function send(sent: EditForm): Promise<boolean> {
    // The user can type while the form is being saved.
    const latest = () => forms.getState()[id] ?? sent;
    const keepOpen = (part: Partial<EditForm>) =>
      forms.setState({ [id]: { ...latest(), isSaving: false, ...part } });

    const newest = await readNewest();
    if (newest.error !== undefined) {
      keepOpen({ banner: companyEditErrorText(newest.status, false, newest.error) });
      return false;
    }
    if (Object.keys(rebaseForm(sent, newest.data).clashes).length) {
      // With the newest company, the form shows them at their fields.
      customers.getState().patchCompany(id, newest.data);
      keepOpen({ banner: CHANGED_ELSEWHERE });
      return true;
    }
    const fields = buildCompanyEditPayload(sent, newest.data);
    // Nothing is left to send if only the response to an earlier save was lost.
    const response = fields
      ? await updateProspectCompany(id, fields, (stored) => !buildCompanyEditPayload(sent, stored))
      : newest;
    if (response.error !== undefined) {
      const { status, error } = response;
      const fieldErrors = 'fieldErrors' in response ? response.fieldErrors : undefined;
      keepOpen({
        errors: { ...latest().errors, ...formErrors(fieldErrors) },
        banner: companyEditErrorText(
          status,
          fieldErrors !== undefined,
          isUserReadableText(error) ? error : undefined,
        ),
      });
      return fieldErrors !== undefined;
    }
    applySaved(response.data);
    if (latest().now === sent.now) close(onSaved);
    else {
      // What was typed since is applied to the stored company when the form is shown.
      keepOpen({ first: sent.now });
      toast.success('已保存；保存期间输入的内容还没有保存');
    }
    return false;
  }

  /** Saves the form and closes it. Returns whether fields have errors, so that the first one gets the focus. */
  async function save(): Promise<boolean> {
    const checked = actions.current();
    if (checked.isSaving) return false;
    const errors = findEditErrors(checked.first, checked.now);
    if (Object.keys(errors).length) {
      actions.write({ errors, banner: CHECK_MARKED_FIELDS });
      return true;
    }
    if (!buildCompanyEditPayload(checked, company)) {
      close(onCancel);
      return false;
    }
    forms.setState({ [id]: { ...checked, isSaving: true, banner: undefined } });
    const unlock = lockContacts(id);
    const hasErrors = await send(checked);
    unlock();
    return hasErrors;
  }

  return { form, actions, save, cancel: () => close(onCancel) };
}
