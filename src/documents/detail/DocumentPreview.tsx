import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { SignedCopyView } from '../../esign/SignedCopyView';
import { signatureStatusLabel } from '../../esign/signature-labels';
import type { FileSignature } from '../../esign/signature-records';
import type { LibraryDocument } from '../../files/file-api';
import { PinchZoom } from '../../files/preview/PinchZoom';
import { maySeeSensitive, sensitiveReadiness } from '../../files/sensitive';
import { SegmentedControl } from '../../kit/fields/choices';
import type { Load } from '../../kit/use-load';
import { FileView } from './FileView';
import { SensitiveLock } from './SensitiveLock';
import { Loaded } from './tab-bodies';
import type { DetailActions } from './use-document-actions';

const SIDES = [
  { id: 'before', label: 'Before signing' },
  { id: 'after', label: 'After signing' },
] as const;

type DocumentPreviewProps = {
  document: LibraryDocument;
  status: string | undefined;
  signing: Load<FileSignature | null>;
  editorOn: boolean;
  isEditing: boolean;
  actions: DetailActions;
};

/** The document before or after signing, or its lock. */
export function DocumentPreview({ document, status, signing, editorOn, isEditing, actions }: DocumentPreviewProps) {
  const { me } = useAuth();
  const [side, setSide] = useState<'before' | 'after'>('before');
  const [unlockedId, setUnlockedId] = useState<number | null>(null);
  const hasSigning = Boolean(signing.value) || signatureStatusLabel(status) !== '';

  function unlock() {
    actions.setError(null);
    setUnlockedId(document.id);
  }

  function content() {
    if (document.sensitive && unlockedId !== document.id) {
      return <SensitiveLock readiness={sensitiveReadiness(me)} onOpen={unlock} />;
    }
    if (hasSigning && side === 'after') {
      return (
        <PinchZoom>
          <Loaded load={signing} what="signed copy">
            {(signed) => <SignedCopyView signed={signed} locked={signed?.sensitive && !maySeeSensitive(me)} />}
          </Loaded>
        </PinchZoom>
      );
    }
    return <FileView document={document} editorOn={editorOn} isEditing={isEditing} onError={actions.setError} />;
  }

  return (
    <div className="flex h-full flex-col gap-3">
      {hasSigning && (
        <div className="flex justify-center max-sm:pt-3">
          <SegmentedControl options={SIDES} value={side} onChange={setSide} />
        </div>
      )}
      <div key={document.id} className="min-h-0 flex-1">
        {content()}
      </div>
    </div>
  );
}
