import type { PlatformData } from '../data';
import { DEFAULT_CAPABILITIES, DEFAULT_NOTIFICATION_PREFS, startingInvoiceTemplate } from '../defaults';
import { attention } from './attention';
import { companies, contacts } from './companies';
import { auditLog, inbox, notifications } from './feed';
import { organization, teamMembers, teams, user } from './people';
import { approvalRules, playbooks } from './playbooks';
import { products, purchaseOrders, purchaseRequests } from './purchasing';
import { displayShipment } from './works/display-shipment';
import { holidayGifts } from './works/holiday-gifts';
import { springSwag } from './works/spring-swag';
import { supplyProgram } from './works/supply-program';
import { welcomeKit } from './works/welcome-kit';

/** The sample workspace's data, a small distributor, shown when there is no server. Never mutated. */
export const PLATFORM_SEED: PlatformData = {
  user,
  organization,
  workspace: { preset: 'distributor', capabilities: DEFAULT_CAPABILITIES },
  teamMembers,
  teams,
  companies,
  contacts,
  products,
  works: [welcomeKit, holidayGifts, supplyProgram, displayShipment, springSwag],
  attention,
  invoices: [],
  bills: [],
  purchaseRequests,
  purchaseOrders,
  playbooks,
  approvals: [],
  notifications,
  auditLog,
  approvalRules,
  notificationPrefs: DEFAULT_NOTIFICATION_PREFS,
  invoiceTemplate: startingInvoiceTemplate(organization.name, user.email),
  inbox,
};
