import { SlackLinkPrompt } from '../../chat/dialogs/SlackLinkPrompt';
import { useHandle, useWorkspace } from '../workspace';

/** Mounts the offer to link a new company or project to a Slack channel. */
export function SlackOffer() {
  const w = useHandle();
  const offer = useWorkspace((state) => state.slackLinkOffer);
  return offer && <SlackLinkPrompt {...offer} onDone={() => w.setState({ slackLinkOffer: null })} />;
}
