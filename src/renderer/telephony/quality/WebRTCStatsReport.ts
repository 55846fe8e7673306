/** The quality record of one answered call as the service stores it; durations are milliseconds. */
export interface WebRTCStatsReport {
  call_id: string;
  sip_call_id: string | null;
  user_id: string;
  webuser_id: string | null;
  e_extension: string | null;
  account_id: string;
  channel_id: string;
  session_id: string;
  direction: 'inbound' | 'outbound';
  pbx_type: 'classic' | 'zel';
  input_audio_device_name?: string;
  output_audio_device_name?: string;
  /** Null when the call ended before the first sample. */
  jitter_average: number | null;
  jitter_count: number;
  jitter_bad_count: number;
  round_trip_time_average: number | null;
  round_trip_time_count: number;
  round_trip_time_bad_count: number;
  outbound_packets_sent: number;
  outbound_packets_lost: number;
  inbound_packets_sent: number;
  inbound_packets_lost: number;
  inbound_initial_delay: number;
  inbound_no_rtp_duration: number;
  inbound_empty_rtp_duration: number;
  inbound_comfort_noise_duration: number;
  inbound_normal_audio_duration: number;
  inbound_total_duration: number;
  inbound_disabled_audio_duration: number;
  outbound_initial_delay: number;
  outbound_no_rtp_duration: number;
  outbound_empty_rtp_duration: number;
  outbound_comfort_noise_duration: number;
  outbound_normal_audio_duration: number;
  outbound_total_duration: number;
  outbound_disabled_audio_duration: number;
  user_agent: string | null;
  operating_system: string | null;
  has_early_audio_anomaly: boolean;
  /** From acceptance to the first packet, null when none came. */
  inbound_first_rtp_duration: number | null;
  outbound_first_rtp_duration: number | null;
}
