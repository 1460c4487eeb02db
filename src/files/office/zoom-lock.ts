let locks = 0;
let savedContent: string | null = null;

/** Keeps the browser from zooming the page, so that a pinch reaches the office editor. Gives back the release. */
export function lockOnlyOfficeViewportZoom(): () => void {
  const viewport = document.querySelector('meta[name="viewport"]');
  if (!viewport) return () => {};
  if (locks++ === 0) {
    savedContent = viewport.getAttribute('content');
    viewport.setAttribute('content', 'width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no');
  }
  let isHeld = true;
  return () => {
    if (!isHeld) return;
    isHeld = false;
    if (--locks > 0) return;
    if (savedContent === null) viewport.removeAttribute('content');
    else viewport.setAttribute('content', savedContent);
  };
}
