import { lazy } from 'react';
import { isApiConfigured } from '../lib/build-settings';
import { PlovrinApp } from './PlovrinApp';

/** The sample workspace, loaded only when no API is configured. */
const Sample = lazy(async () => {
  const { sampleWorkspace } = await import('../sample-ledger/sample-workspace');
  const data = sampleWorkspace();
  return { default: () => <PlovrinApp sample={data} /> };
});

/** The page under /app. */
export default function Workspace() {
  return isApiConfigured ? <PlovrinApp /> : <Sample />;
}
