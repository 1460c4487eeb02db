import { lazy } from 'react';
import { isApiConfigured } from '../lib/build-settings';
import { PlovrinApp } from './PlovrinApp';

/** Without a server there is a workspace to try things in. Nobody else loads it. */
const Sample = lazy(async () => {
  const { sampleWorkspace } = await import('../receivables/sample-workspace');
  const data = sampleWorkspace();
  return { default: () => <PlovrinApp sample={data} /> };
});

/** The page under /app. */
export default function Workspace() {
  return isApiConfigured ? <PlovrinApp /> : <Sample />;
}
