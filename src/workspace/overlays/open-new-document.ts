import type { Dropped } from '../../lib/device/dropped-files';
import type { Workspace } from '../state';

export const openNewDocument = (w: Workspace, dropped: Dropped = { files: [], hasFolder: false }) =>
  w.setState({ newDocument: dropped });
