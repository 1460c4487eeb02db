import { type ReactNode, useEffect, useState } from 'react';
import { useAuth } from '../auth/AuthProvider';
import { BottomBanners } from '../auth/banners/BottomBanners';
import { GoogleReconnectBanner, StripeReconnectBanner } from '../auth/banners/reconnect';
import { MfaBanner } from '../auth/two-step/MfaBanner';
import { RequestSignatureContext, SignatureRevisionContext } from '../esign/signature-contexts';
import { ConfirmHost } from '../kit/pop-ups/ConfirmHost';
import { NoticePlace } from '../kit/pop-ups/Notice';
import { TypedContext, typedBy } from '../kit/use-typed';
import type { PlatformData } from '../state/data';
import { may } from '../state/roles';
import { LateAssistant } from './assistant/LateAssistant';
import { Frame } from './frame/Frame';
import { closeNotice } from './notice';
import { Overlays } from './overlays/Overlays';
import { Section } from './sections/Section';
import { createStarter } from './start';
import { createWorkspace, takeSession, useHandle, useWorkspace, WorkspaceProvider } from './workspace';

/** The workspace of the signed-in person, or the sample when there is no server. */
export function PlovrinApp({ sample }: { sample?: PlatformData }) {
  const { user, me, getToken } = useAuth();
  const [w] = useState(() => createWorkspace({ user, me, getToken }, new URL(window.location.href), sample));
  const [start] = useState(() => createStarter(w));
  const [typed] = useState(() => typedBy(`${user?.uid} at ${me?.user.organization_id}`));
  useEffect(() => takeSession(w, { user, me, getToken }), [w, user, me, getToken]);
  useEffect(() => start(), [start]);
  return (
    <WorkspaceProvider value={w}>
      <TypedContext value={typed}>
        <SignatureProviders>
          <Frame
            banners={
              <BottomBanners>
                <MfaBanner />
                <GoogleReconnectBanner mayManageSettings={!me || may('manage_settings', me.user)} />
                <StripeReconnectBanner />
              </BottomBanners>
            }
          >
            <Section />
          </Frame>
          <LateAssistant />
          <Overlays />
        </SignatureProviders>
      </TypedContext>
      <CurrentNotice />
      <ConfirmHost />
    </WorkspaceProvider>
  );
}

function SignatureProviders({ children }: { children: ReactNode }) {
  const w = useHandle();
  const revision = useWorkspace((state) => state.signatureRevision);
  return (
    <RequestSignatureContext value={(signatureIntent) => w.setState({ signatureIntent })}>
      <SignatureRevisionContext value={revision}>{children}</SignatureRevisionContext>
    </RequestSignatureContext>
  );
}

function CurrentNotice() {
  const w = useHandle();
  const notice = useWorkspace((state) => state.notice);
  return <NoticePlace notice={notice} onClose={() => closeNotice(w)} />;
}
