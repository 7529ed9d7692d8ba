import { PhotoTool } from '@/components/photos/PhotoTool';

export default function PhotoCutoutScreen() {
  return <PhotoTool kind="idPhoto" />;
}
