import type { World } from '../../core';
import type { KbSiteRecord } from '../records';
import { kbSites } from '../seed';
import { hostOf, siteKey } from './address';

export const MAX_SITES = 5;

export const sitesOf = (world: World, owner: string): KbSiteRecord[] => world.ownedBy(kbSites, owner);

export const isRegistered = (world: World, owner: string, url: string): boolean =>
  sitesOf(world, owner).some((site) => siteKey(site.url) === siteKey(url));

/** Adds a site that has not been read yet. */
export function addSite(world: World, owner: string, url: string, identityVerdict = 'verified') {
  const site: KbSiteRecord = {
    id: world.nextId('kb-site'),
    user_id: owner,
    url,
    host: hostOf(url),
    status: 'pending',
    lastCrawledAt: null,
    isPrimary: !sitesOf(world, owner).length,
    identityVerdict,
  };
  world.get(kbSites).push(site);
  return site;
}
