interface AgentForm<Slots> {
  name: string;
  avatar_url?: string | null;
  description?: string | null;
  prompt_slots: Slots;
}

/** What the agent editor sends when it saves. */
export const createFormToUpdateRequest = <Slots>(form: AgentForm<Slots>) => ({
  name: form.name.trim(),
  avatar_url: form.avatar_url ?? null,
  description: form.description?.trim() ?? '',
  prompt_slots: form.prompt_slots,
});
