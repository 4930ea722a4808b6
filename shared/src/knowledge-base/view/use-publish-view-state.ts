import { useEffect } from 'react';
import { useKnowledgeBaseStore } from '../store';
import { VIEW_STATES, type KbRoute } from './address';
import { setKnowledgeBaseNav } from './directory';
import { openKb, useKbRoute } from './navigate';

const EVENT = 'vostrel:knowledge-base-state';
type Page = { __VOSTREL_KB_STATE__?: unknown };

/** Publishes the view state to embedding code through a global and an event, and adopts what that code publishes. */
export function usePublishViewState(): void {
  const store = useKnowledgeBaseStore();
  const route = useKbRoute();
  useEffect(() => {
    let published: unknown;
    const publish = () => {
      const { nav, created } = store.getState();
      published = { ...route, nav, created: created === true };
      (window as Page).__VOSTREL_KB_STATE__ = published;
      window.dispatchEvent(new CustomEvent(EVENT, { detail: published }));
    };
    const adopt = ({ detail }: CustomEventInit<Partial<KbRoute & { nav: [] }>>) => {
      if (!detail || typeof detail !== 'object' || detail === published) return;
      const view = VIEW_STATES.find((state) => state === detail.view);
      if (detail.nav) setKnowledgeBaseNav(store, detail.nav);
      if (view) openKb({ ...detail, view }, 'replace');
    };
    publish();
    const stop = store.subscribe(publish);
    window.addEventListener(EVENT, adopt as EventListener);
    return () => {
      stop();
      window.removeEventListener(EVENT, adopt as EventListener);
    };
  }, [store, route]);
}
