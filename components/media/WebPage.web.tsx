import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { Spinner } from '@/components/ui';
import type { WebPageProps } from './WebPage';

/**
 * A page of the web in a frame of its own: it runs its scripts, but sees nothing of the app or its storage.
 * Such a frame tells neither its title nor its address, only that another page has come. A trusted one may say
 * where it is.
 */
export default function WebPage({
  url,
  ref,
  onLoading,
  onNavigation,
  isTrusted,
  isVideo,
  color,
}: WebPageProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const followed = useRef(-1);
  const steppingBack = useRef(false);
  const [isWaiting, setWaiting] = useState(true);
  useEffect(() => onLoading?.(true), [onLoading]);
  useImperativeHandle(
    ref,
    () => ({
      goBack() {
        steppingBack.current = true;
        window.history.back();
      },
    }),
    [],
  );
  useEffect(() => {
    const hear = ({ source, data }: MessageEvent) => {
      if (source === frame.current?.contentWindow && typeof data === 'string')
        onNavigation?.({ canGoBack: false, url: data });
    };
    if (isTrusted) window.addEventListener('message', hear);
    return () => window.removeEventListener('message', hear);
  }, [isTrusted, onNavigation]);
  // Other sites keep what they store. One of the app's own pages would reach what the app stores.
  const ownStore = new URL(url).origin === window.location.origin ? '' : 'allow-same-origin';
  const arrived = () => {
    followed.current += steppingBack.current ? -1 : 1;
    steppingBack.current = false;
    setWaiting(false);
    onLoading?.(false);
    onNavigation?.({ canGoBack: followed.current > 0 });
  };
  return (
    <>
      <iframe
        ref={frame}
        title="网页"
        src={url}
        sandbox={`allow-scripts allow-forms allow-popups ${ownStore}`}
        allow={isVideo ? 'autoplay; fullscreen' : undefined}
        onLoad={arrived}
        style={{ flex: 1, border: 'none', background: '#ffffff' }}
      />
      {isWaiting ? <Spinner size="large" color={color} style={StyleSheet.absoluteFill} /> : null}
    </>
  );
}
