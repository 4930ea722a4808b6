interface AgentForm<Slots> {
  name: string;
  avatar_url?: string | null;
  description?: string | null;
  prompt_slots: Slots;
}

/** Builds the request that saves the agent editor's form. */
export const createFormToUpdateRequest = <Slots>(form: AgentForm<Slots>) => ({
  name: form.name.trim(),
  avatar_url: form.avatar_url ?? null,
  description: form.description?.trim() ?? '',
  prompt_slots: form.prompt_slots,
});
