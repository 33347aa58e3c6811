package app.quelmira.background

import android.content.BroadcastReceiver
import android.content.Context
import android.content.Intent
import android.content.IntentFilter
import android.media.AudioAttributes
import android.media.AudioManager
import android.media.MediaPlayer
import android.os.Vibrator

/** As an alarm it is heard where music is muted, and felt in battery saver and out of sight. It begins at once, and lasts until its end. */
class Alarm(private val context: Context, vibrates: Boolean) {
  private val attributes = AudioAttributes.Builder()
    .setUsage(AudioAttributes.USAGE_ALARM)
    .setContentType(AudioAttributes.CONTENT_TYPE_SONIFICATION)
    .build()

  private val player: MediaPlayer? =
    MediaPlayer.create(context, R.raw.alarm, attributes, AudioManager.AUDIO_SESSION_ID_GENERATE)?.apply {
      isLooping = true
      start()
    }

  private val vibrator = if (vibrates) context.getSystemService(Vibrator::class.java) else null

  private val screenOff = object : BroadcastReceiver() {
    override fun onReceive(context: Context, intent: Intent) = vibrate()
  }

  init {
    vibrate()
    // The system ends every vibration as the screen goes dark; who has the lowest priority hears of it afterwards.
    val filter = IntentFilter(Intent.ACTION_SCREEN_OFF).apply { priority = IntentFilter.SYSTEM_LOW_PRIORITY }
    context.registerReceiver(screenOff, filter)
  }

  // The newer ways do the same, and the oldest phones lack them.
  @Suppress("DEPRECATION")
  private fun vibrate() {
    vibrator?.vibrate(longArrayOf(0, 500, 500), 0, attributes)
  }

  fun end() {
    context.unregisterReceiver(screenOff)
    vibrator?.cancel()
    player?.release()
  }
}
