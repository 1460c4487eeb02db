import { LoadingState } from '../../kit/states';

type EditorAreaProps = {
  containerId: string;
  /** The text of the cover that lies over the editor while it opens. */
  loading: string | null;
  /** Takes no typing while it is being saved: the stored version would not have it. */
  isSaving?: boolean;
  className?: string;
};

/** The place of an office editor in a flex column. */
export const EditorArea = ({ containerId, loading, isSaving, className = 'min-h-0' }: EditorAreaProps) => (
  <div inert={isSaving} className={`relative flex-1 bg-paper ${className}`}>
    <div id={containerId} className="absolute inset-0" />
    {loading && (
      <div className="absolute inset-0 grid place-items-center bg-sunken">
        <LoadingState label={loading} />
      </div>
    )}
  </div>
);
