import { useState } from 'react';
import type { StoreApi } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';
import { createStepDrafts, type StepDrafts } from './step-drafts';

const context = defineSimpleStore<StepDrafts>('StepDraftsProvider', 'useStepDrafts', createStepDrafts);
/** Stands around the workbench and outlives its tabs and pages. */
export const StepDraftsProvider = context.Provider;

/** Those of the workbench; a card that stands alone keeps its own. */
export function useStepDrafts(): StoreApi<StepDrafts> {
  const [own] = useState(createStepDrafts);
  return context.useOptionalStoreApi() ?? own;
}
