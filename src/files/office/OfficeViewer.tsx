import { useEffect, useEffectEvent, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { Note } from '../../kit/Note';
import { PinchZoom } from '../preview/PinchZoom';
import { StoredWordPreview } from '../preview/StoredWordPreview';
import { EditorArea } from './EditorArea';
import { getEditorConfig } from './editor-api';
import { useOfficeEditor } from './use-office-editor';
import { lockOnlyOfficeViewportZoom } from './zoom-lock';

/** A Word file in the document server's read-only viewer, or as simplified text when that fails. */
export function OfficeViewer({ fileId, filename }: { fileId: number; filename: string }) {
  const [failure, setFailure] = useState<{ fileId: number; why: string } | null>(null);
  if (failure && failure.fileId !== fileId) setFailure(null);
  if (!failure) return <RichView key={fileId} fileId={fileId} onFailed={(why) => setFailure({ fileId, why })} />;
  return (
    <div className="grid h-full grid-cols-1 grid-rows-[auto_minmax(0,1fr)] gap-3">
      <Note>Rich preview unavailable ({failure.why}). Showing a simplified text view.</Note>
      <PinchZoom reflows>
        <StoredWordPreview fileId={fileId} filename={filename} />
      </PinchZoom>
    </div>
  );
}

function RichView({ fileId, onFailed }: { fileId: number; onFailed: (why: string) => void }) {
  const { getToken } = useAuth();
  const getConfig = getToken && (() => getEditorConfig(fileId, getToken, 'view'));
  const { containerId, isReady, error } = useOfficeEditor(getConfig, { mode: 'view', noun: 'viewer' });
  useEffect(lockOnlyOfficeViewportZoom, []);
  const fail = useEffectEvent(onFailed);
  useEffect(() => {
    if (error) fail(error);
  }, [error]);
  return (
    <div className="flex h-full flex-col overflow-y-auto">
      <EditorArea containerId={containerId} loading={isReady ? null : 'Opening preview…'} className="min-h-128" />
    </div>
  );
}
