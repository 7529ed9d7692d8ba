import { PhotoTool } from '@/components/photos/PhotoTool';

export default function PhotoScanScreen() {
  return <PhotoTool kind="scan" />;
}
