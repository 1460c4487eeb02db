import { useLoad } from '../../kit/use-load';

async function drawQrCode(link: string) {
  const { renderSVG } = await import('uqr');
  return `data:image/svg+xml,${encodeURIComponent(renderSVG(link, { border: 1 }))}`;
}

/** The authenticator link as a QR code. Its border is white in both themes, or cameras can't detect the code. */
export function AuthenticatorQrCode({ link }: { link: string }) {
  // Without the library, or with a link that fits into no code, the key can still be entered by hand.
  const { value: image } = useLoad(() => drawQrCode(link), [link]);
  return (
    <div className="w-fit rounded-lg border border-line bg-white p-3">
      {image ? (
        <img src={image} width={200} height={200} alt="QR code to add Plovrin to your authenticator app" />
      ) : (
        <div className="size-50 bg-press" />
      )}
    </div>
  );
}
