import { LoadingState } from '../../kit/states';

type EditorAreaProps = {
  containerId: string;
  /** The text of the cover that lies over the editor while it opens. */
  loading: string | null;
  className?: string;
};

/** The place of an office editor in a flex column. */
export const EditorArea = ({ containerId, loading, className = 'min-h-0' }: EditorAreaProps) => (
  <div className={`relative flex-1 bg-paper ${className}`}>
    <div id={containerId} className="absolute inset-0" />
    {loading && (
      <div className="absolute inset-0 grid place-items-center bg-sunken">
        <LoadingState label={loading} />
      </div>
    )}
  </div>
);
