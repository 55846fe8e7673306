/** A microphone or an output of this computer. */
export interface AudioDevice {
  id: string;
  groupId: string;
  name: string;
  type: 'input' | 'output';
  /** The entry that follows the system's default device. */
  default: boolean;
  /** Product name of the HID headset that belongs to this device. */
  hidDevice?: string;
}
