import { part } from '../core/world';
import type { ProspectCompany } from './records';

export const companies = part('prospect-companies', (): ProspectCompany[] => []);
