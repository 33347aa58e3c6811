package app.quelmira.background

import android.content.Context
import android.content.Intent
import androidx.core.content.ContextCompat
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class BackgroundModule : Module() {
  private val context: Context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  private var alarm: Alarm? = null

  private fun stopAlarm() {
    alarm?.end()
    alarm = null
  }

  override fun definition() = ModuleDefinition {
    Name("Background")

    // The system refuses while the app is out of sight.
    Function("start") { title: String, text: String ->
      val intent = Intent(context, BackgroundService::class.java).putExtra("title", title).putExtra("text", text)
      ContextCompat.startForegroundService(context, intent)
    }

    Function("stop") {
      context.stopService(Intent(context, BackgroundService::class.java))
    }

    // Only while the app is seen; what is given up can be given up at any time.
    Function("record") { microphone: Boolean, camera: Boolean ->
      BackgroundService.record(context, microphone, camera)
    }

    // After a crash the system begins the service of the positions anew, and its library does not know it then.
    Function("stopPositions") {
      context.stopService(Intent().setClassName(context, "expo.modules.location.services.LocationTaskService"))
    }

    Function("startAlarm") { vibrates: Boolean ->
      stopAlarm()
      alarm = Alarm(context, vibrates)
    }

    Function("stopAlarm") {
      stopAlarm()
    }

    // The interface starts anew, and signs in again by itself.
    OnDestroy {
      stopAlarm()
      appContext.reactContext?.let { it.stopService(Intent(it, BackgroundService::class.java)) }
    }
  }
}
