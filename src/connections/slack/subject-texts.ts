import type { SlackSubjectType } from './link-api';

/** `what` names the record inside a sentence, and `mirrors` says what a linked channel would get. */
export const SLACK_SUBJECT_TEXTS: Record<SlackSubjectType, { what: string; mirrors: string }> = {
  company: {
    what: 'this client or vendor',
    mirrors:
      'Comments here, and a thread for each bill, invoice and document, mirror to a private Slack channel. Plovrin keeps its members to the people who can open this company.',
  },
  conversation: {
    what: 'this channel',
    mirrors: "Messages here and in the Slack channel mirror both ways. Plovrin keeps its members to this channel's.",
  },
  work: {
    what: 'this project',
    mirrors:
      "Comments and activity for this project mirror to a private Slack channel. A stand-alone project gets its own channel; one under a client uses that client's channel (this project as a thread).",
  },
  bill: {
    what: 'this bill',
    mirrors:
      "Activity for this bill mirrors to a private Slack channel (its own, or its vendor's channel as a thread).",
  },
  invoice: {
    what: 'this invoice',
    mirrors:
      "Activity for this invoice mirrors to a private Slack channel (its own, or its client's channel as a thread).",
  },
  file: {
    what: 'this document',
    mirrors:
      "Comments on this document mirror to a private Slack channel (its own, or its client's channel as a thread).",
  },
  expense_report: {
    what: 'this expense report',
    mirrors: 'Comments and activity for this expense report mirror to a private Slack channel.',
  },
};
